import type {AndroidAutoStart, BrimolaAndroidAutoModule} from './contract'

export const BrimolaAndroidAuto: BrimolaAndroidAutoModule = {
  getConstants: () => ({}),
  on: () => () => undefined,
  init: () => undefined,
  goOffline: () => undefined,
  destroy: () => undefined,
  minimizeApp: () => undefined,
  addChildrenToId: () => undefined,
  removeChildrenFromId: () => undefined,
  replaceChild: () => undefined,
  findAndUpdateChild: () => undefined,
}

export const AndroidAutoModule: AndroidAutoStart = {
  wasAppStartedFromAndroidAuto: () => false,
  turnOffShowWhenLocked: () => undefined,
  // Refused, it would send the listener to a setting that does not exist.
  getDrawOverAppsPermission: async () => true,
  askDrawOverAppsPermission: () => undefined,
}
