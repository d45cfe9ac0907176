export type Permission = 'granted' | 'denied' | 'blocked'

export type Notifications = {
  permission(): Promise<Permission>
  request(o: {alert: boolean; sound: boolean; badge: boolean; provisional: boolean}): Promise<void>
}
