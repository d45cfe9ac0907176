export type AlertButton = {text: string; onPress?(): void; style?: 'cancel' | 'destructive'}

export type Alerts = {show(title: string, message?: string, buttons?: AlertButton[]): void}
