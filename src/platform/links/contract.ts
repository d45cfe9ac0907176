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
export type LinkEvent = {error?: Error; params: LinkData; isFromApp?: boolean} // the user pressed it in the application

export type Links = {
  // links from the system
  initialUrl(): Promise<string | null>
  onUrl(cb: (url: string) => void): Off
  // links from the link service
  onLink(cb: (event: LinkEvent) => void): Off
  leadsHere(url: string): boolean // whether the URL opens a screen of the application
  latestParams(): Promise<LinkData>
  openOwnLink(url: string): void // for a URL that `leadsHere`, pressed in the application
  setRequestMetadata(key: string, value: string): void
  createShortLink(id: string, about: {title: string; contentDescription: string}, use: {feature: string; channel: string}, data: object): Promise<{url: string}>

  open(url: string): Promise<void>
  openInApp(url: string): Promise<void> // in the in-app browser, otherwise in the system's
  openAppSettings(): Promise<void>
  openStorageSettings(): Promise<void>
}
