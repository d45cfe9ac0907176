export type Row = {
  id: string | number
  text: string
  detailText?: string
  image?: object
  symbol?: string
  rows?: unknown[]
  listType?: 'ListItem' | 'ListImageRowItem'
  listImageRowImages?: {image?: object}[]
  metadata?: object[] // the item behind each of these images
}
export type Section<Item extends Row = Row> = {header?: string; items: Item[]}

export type ListTemplateConfig<Item extends Row = Row> = {
  sections: Section<Item>[]
  id: string
  title: string
  label?: string
  tabSymbol?: string
  leadingNavigationBarButtons?: {type: 'text'; title: string; disabled: boolean}[]
  emptyViewTitleVariants?: string[]
  emptyViewSubtitleVariants?: string[]
  overrideBackButton?: boolean
  onItemSelect?(row: Item & {index: number}): void // the row as passed in, and its index in the section
  onDidAppear?(): void // each time it becomes visible
  onBackButtonPressed?(): void
}
export type NowPlayingTemplateConfig = {onDidAppear?(): void}
export type AlertTemplateConfig = {titleVariants: string[]}

export type ConnectedCar = {width: number; maximumListItemCount: number}
export type EmptyMessage = {emptyViewTitleVariants: string[]; emptyViewSubtitleVariants: string[]}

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
    updateListTemplateEmptyMessage(idPrefix: string, texts: EmptyMessage): void
  }
  emitter: {addListener(event: 'nowPlayingButton', cb: (e: {button: string}) => void): {remove(): void}}
}

export type RowImage = (url?: string) => object
