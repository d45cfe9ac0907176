import type {Off} from '../contract'

/** The native module's names for its events, modes, commands, root nodes and flags. */
export type AndroidAutoConstants = Record<
  | 'TREE_ITEM_SELECTED'
  | 'EPISODE_SELECTED'
  | 'PLAYBACK_EVENT'
  | 'SELECTED'
  | 'NEEDS_DATA'
  | 'PLAY'
  | 'PAUSE'
  | 'SKIP_TO_NEXT'
  | 'SKIP_TO_PREV'
  | 'SEEK_TO'
  | 'SEEK_POS'
  | 'AA_HOME'
  | 'AA_LIBRARY'
  | 'AA_DOWNLOADS'
  | 'BROWSABLE'
  | 'PLAYABLE',
  string
>

export type AndroidAutoItem = {id: string; title?: string; subtitle?: string; uri?: string; flag?: unknown; extras?: object}

export type BrimolaAndroidAutoModule = {
  getConstants(): AndroidAutoConstants
  on(event: unknown, cb: (payload: Record<string, unknown>) => void): Off
  init(o: {episodeCount: number; seasonCount?: number; isLoggedIn: boolean; reinit?: boolean}): void
  goOffline(): void
  destroy(): void
  minimizeApp(): void
  addChildrenToId(o: {targetId: string; children: AndroidAutoItem[]; concat?: boolean; update?: boolean; extras?: object}): void
  removeChildrenFromId(o: {targetId: string}): void
  replaceChild(o: {targetId: string; child: AndroidAutoItem}): void
  findAndUpdateChild(id: string, change: {subtitle: string}): void
}

export type AndroidAutoStart = {
  wasAppStartedFromAndroidAuto(): boolean
  turnOffShowWhenLocked(): void
  /** Always false until `app.json` no longer blocks the permission SYSTEM_ALERT_WINDOW: remove it there when you add the native module. */
  getDrawOverAppsPermission(): Promise<boolean>
  askDrawOverAppsPermission(): void
}
