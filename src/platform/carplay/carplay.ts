import type {AlertTemplateConfig, CarPlayModule, ListTemplateConfig, NowPlayingTemplateConfig, RowImage, Section, TabBarTemplateConfig} from './contract'

/** No kit for this car system runs on the toolkit yet: templates can be built, and nobody shows them. */
export class ListTemplate {
  constructor(readonly config: ListTemplateConfig) {}
  updateSections(sections: Section[]) {
    this.config.sections = sections
  }
}
export class TabBarTemplate {
  constructor(readonly config: TabBarTemplateConfig) {}
}
export class NowPlayingTemplate {
  constructor(readonly config: NowPlayingTemplateConfig) {}
}
export class AlertTemplate {
  constructor(readonly config: AlertTemplateConfig) {}
}
export type Template = ListTemplate | TabBarTemplate | NowPlayingTemplate | AlertTemplate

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
