import {createListeners} from '../listeners'
import type {AlertTemplateConfig, CarPlayModule, ListTemplateConfig, NowPlayingTemplateConfig, Row, RowImage, Section} from './contract'

/** Lists whose rows or texts have changed, for the car that shows them. */
export const listChanges = createListeners()

export class ListTemplate<Item extends Row = Row> {
  constructor(readonly config: ListTemplateConfig<Item>) {}
  updateSections(sections: Section<Item>[]) {
    this.config.sections = sections
    listChanges.tell()
  }
}
export class TabBarTemplate {
  constructor(readonly config: {templates: ListTemplate[]; title: string; id: string}) {}
}
export class NowPlayingTemplate {
  constructor(readonly config: NowPlayingTemplateConfig) {}
}
export class AlertTemplate {
  constructor(readonly config: AlertTemplateConfig) {}
}
export type Template = ListTemplate | TabBarTemplate | NowPlayingTemplate | AlertTemplate

/** No kit for this car system runs on the toolkit yet: templates can be built, and nobody shows them. In a browser the devices panel brings a car. */
export const CarPlay: CarPlayModule<Template, AlertTemplate> = {
  platformAndVersionSupported: false,
  connected: false,
  setRootTemplate: () => undefined,
  pushTemplate: () => undefined,
  popTemplate: () => undefined,
  popToRootTemplate: () => undefined,
  presentTemplate: () => undefined,
  dismissTemplate: () => undefined,
  registerOnConnect: () => undefined,
  registerOnDisconnect: () => undefined,
  unregisterOnConnect: () => undefined,
  unregisterOnDisconnect: () => undefined,
  bridge: {checkForConnection: () => undefined, initializeNowPlayingTemplate: () => undefined, updateListTemplateEmptyMessage: () => undefined},
  emitter: {addListener: () => ({remove: () => undefined})},
}

export const rowImage: RowImage = url => ({uri: url})
