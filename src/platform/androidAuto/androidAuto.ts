import type {AndroidAutoConstants, AndroidAutoStart, BrimolaAndroidAutoModule} from './contract'

const CONSTANTS: AndroidAutoConstants = {
  TREE_ITEM_SELECTED: 'TREE_ITEM_SELECTED',
  EPISODE_SELECTED: 'EPISODE_SELECTED',
  PLAYBACK_EVENT: 'PLAYBACK_EVENT',
  SELECTED: 'SELECTED',
  NEEDS_DATA: 'NEEDS_DATA',
  PLAY: 'PLAY',
  PAUSE: 'PAUSE',
  SKIP_TO_NEXT: 'SKIP_TO_NEXT',
  SKIP_TO_PREV: 'SKIP_TO_PREV',
  SEEK_TO: 'SEEK_TO',
  SEEK_POS: 'SEEK_POS',
  AA_HOME: 'AA_HOME',
  AA_LIBRARY: 'AA_LIBRARY',
  AA_DOWNLOADS: 'AA_DOWNLOADS',
  BROWSABLE: 'BROWSABLE',
  PLAYABLE: 'PLAYABLE',
}

/** The native module is not written yet, so these are no-ops. In a browser the devices panel simulates a car. */
export const BrimolaAndroidAuto: BrimolaAndroidAutoModule = {
  getConstants: () => CONSTANTS,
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
  // With false, the user would be sent to a setting that does not exist.
  getDrawOverAppsPermission: async () => true,
  askDrawOverAppsPermission: () => undefined,
}
