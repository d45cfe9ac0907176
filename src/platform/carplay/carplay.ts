import {createListeners} from '../listeners'
import type {AlertTemplateConfig, CarPlayModule, ListTemplateConfig, NowPlayingTemplateConfig, Row, RowImage, Section} from './contract'

/** Notifies the simulated car when a list has new rows, so that it re-renders. */
export const listChanges = createListeners()

export class ListTemplate<Item extends Row = Row> {
  constructor(readonly config: ListTemplateConfig<Item>) {}
  updateSections(sections: Section<Item>[]) {
    this.config.sections = sections
    listChanges.notify()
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

/** No CarPlay package supports our version of React Native yet, so these are no-ops. In a browser the devices panel simulates a car. */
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
