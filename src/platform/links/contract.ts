import type {Off} from '../contract'

export type LinkData = {
  '+clicked_branch_link'?: boolean
  '+non_branch_link'?: string
  $deeplink_path?: string
  '~campaign'?: string
  redirect_uri?: string
  client_id?: string
  state?: string
  scope?: string
}
export type LinkEvent = {error?: Error; params: LinkData}

export type Links = {
  // from the system
  initialUrl(): Promise<string | null>
  onUrl(cb: (url: string) => void): Off
  // from the link service
  onLink(cb: (event: LinkEvent) => void): Off
  isServiceLink(url: string): boolean
  latestParams(): Promise<LinkData>
  openServiceLink(url: string): void
  setRequestMetadata(key: string, value: string): void
  createShortLink(id: string, about: {title: string; contentDescription: string}, use: {feature: string; channel: string}, data: object): Promise<{url: string}>

  open(url: string): Promise<void>
  openInApp(url: string): Promise<void> // in-app browser, else the system's
  openAppSettings(): Promise<void>
  openStorageSettings(): Promise<void>
}
