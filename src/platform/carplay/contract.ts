export type Row = {
  id: string | number
  text: string
  detailText?: string
  image?: object
  symbol?: string
  rows?: unknown[]
  listType?: 'ListItem' | 'ListImageRowItem'
  listImageRowImages?: {image?: object}[]
}
export type Section = {header?: string; items: Row[]}

export type ListTemplateConfig = {
  sections: Section[]
  id: string
  title: string
  label?: string
  tabSymbol?: string
  leadingNavigationBarButtons?: {type: 'text'; title: string; disabled: boolean}[]
  emptyViewTitleVariants?: string[]
  emptyViewSubtitleVariants?: string[]
  overrideBackButton?: boolean
  onItemSelect?(row: Row & {index: number}): void
  onDidAppear?(): void
  onBackButtonPressed?(): void
}
export type ListTemplate = {updateSections(sections: Section[]): void}
export type TabBarTemplateConfig = {templates: ListTemplate[]; title: string; id: string}
export type NowPlayingTemplateConfig = {onDidAppear?(): void}
export type AlertTemplateConfig = {titleVariants: string[]}

export type ConnectedCar = {width: number; maximumListItemCount: number}

export type CarPlayModule<Template = object, Alert = object> = {
  platformAndVersionSupported: boolean
  connected: boolean
  setRootTemplate(t: Template): void
  pushTemplate(t: Template, animated?: boolean): void
  popTemplate(animated?: boolean): void
  popToRootTemplate(): void
  presentTemplate(t: Alert): void
  dismissTemplate(): void
  registerOnConnect(cb: (car: ConnectedCar) => void): void
  registerOnDisconnect(cb: () => void): void
  unregisterOnConnect(cb: (car: ConnectedCar) => void): void
  unregisterOnDisconnect(cb: () => void): void
  bridge: {
    checkForConnection(): void
    initializeNowPlayingTemplate(): void
    updateListTemplateEmptyMessage(idPrefix: string, texts: {emptyViewTitleVariants: string[]; emptyViewSubtitleVariants: string[]}): void
  }
  emitter: {addListener(event: 'nowPlayingButton', cb: (e: {button: string}) => void): {remove(): void}}
}

export type RowImage = (url?: string) => object
