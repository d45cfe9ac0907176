import {
  ANDROID_AUTO_MODAL,
  ATMOS_WARNING_MODAL_KEY,
  DELETE_MODAL_KEY,
  INSUFFICIENT_STORAGE_MODAL_KEY,
  MULTICAST_MODAL_KEY,
  NOTIFICATION_MODAL_KEY,
  OFFLINE_MODAL_KEY,
  RESTRICTED_BATTERY_MODAL_KEY,
  VIDEO_WIFI_ONLY_MODAL_KEY,
} from '#/core/names/modalKeys'
import type {AppThunk} from '#/data/store/rootReducer'
import type {ModalEntry} from '#/data/store/slices/modal'
import {setModal} from './modal'

type NoProps = Record<string, never>

/** Dialogs that code without UI can open by name, with the props of their components. */
export type Notices = {
  /** `retryAction` runs if the network returns while the notice is open. */
  offline: {retryAction?: () => void}
  atmosWarning: NoProps
  restrictedBattery: NoProps
  notificationsBlocked: NoProps
  insufficientStorage: NoProps
  androidAuto: NoProps
  videoWifiOnly: NoProps
  accountDeletion: NoProps
  castDevices: NoProps
}

const KEYS: Record<keyof Notices, string> = {
  offline: OFFLINE_MODAL_KEY,
  atmosWarning: ATMOS_WARNING_MODAL_KEY,
  restrictedBattery: RESTRICTED_BATTERY_MODAL_KEY,
  notificationsBlocked: NOTIFICATION_MODAL_KEY,
  insufficientStorage: INSUFFICIENT_STORAGE_MODAL_KEY,
  androidAuto: ANDROID_AUTO_MODAL,
  videoWifiOnly: VIDEO_WIFI_ONLY_MODAL_KEY,
  accountDeletion: DELETE_MODAL_KEY,
  castDevices: MULTICAST_MODAL_KEY,
}

const OPTIONS: {[Name in keyof Notices]?: Pick<ModalEntry, 'priority' | 'style'>} = {
  offline: {priority: 'MODAL_PRIORITY_HIGH'},
  castDevices: {style: {backgroundColor: 'transparent', pointerEvents: 'box-none'}},
}

/** The host looks up the component by `notice` and renders it inside the dimmed overlay. */
type NoticeEntry = ModalEntry & {notice: keyof Notices; props: object}

export const isNoticeEntry = (entry: ModalEntry): entry is NoticeEntry => 'notice' in entry

export function showNotice<Name extends keyof Notices>(notice: Name, props?: Notices[Name]): AppThunk {
  const entry: NoticeEntry = {notice, props: props ?? {}, ...OPTIONS[notice]}
  return setModal(KEYS[notice], entry)
}
