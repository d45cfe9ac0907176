import type {ComponentType} from 'react'
import {AndroidAutoPermissionModal} from '#/car/androidAuto/AndroidAutoPermissionModal'
import {DeviceSheet} from '#/catalogue/DeviceSheet'
import type {Notices} from '#/data/modal/notices'
import {AtmosWarningModal} from '#/playback/player/view/AtmosWarningModal'
import {RestrictedBatteryModal} from '#/playback/player/view/RestrictedBatteryModal'
import {VideoWifiOnly} from '#/playerScreens/sheet/VideoWifiOnly'
import {AccountDeletionModal} from '#/settings/AccountDeletionModal'
import {OfflineModal} from '#/shell/offline/OfflineModal'
import {NotificationsModal} from '#/shows/follow/NotificationsModal'
import {InsufficientStorageModal} from '#/shows/library/InsufficientStorageModal'

/** The component of each notice that `showNotice` can open. */
export const noticeViews: {[Name in keyof Notices]: ComponentType<Notices[Name]>} = {
  offline: OfflineModal,
  atmosWarning: AtmosWarningModal,
  restrictedBattery: RestrictedBatteryModal,
  notificationsBlocked: NotificationsModal,
  insufficientStorage: InsufficientStorageModal,
  androidAuto: AndroidAutoPermissionModal,
  videoWifiOnly: VideoWifiOnly,
  accountDeletion: AccountDeletionModal,
  castDevices: DeviceSheet,
}
