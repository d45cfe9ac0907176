import {Dimensions} from 'react-native'
import {phone} from '#/platform/phone/phone'
import {ENV_NAME} from './env'

const NOTCHED_PHONE_HEIGHT = 812
const FIRST_IOS_WITH_ATMOS = 14.8

const measure = () => {
  const {width, height} = Dimensions.get('window')
  return {width, height, screenHeight: phone.screenHeight() ?? height}
}
let measured: ReturnType<typeof measure> | undefined
/** Measured once and cached: layouts are made for one size. */
const sizes = () => {
  measured ??= measure()
  return measured
}

/** Properties of the device that don't change while the app runs. */
export const deviceInfo = {
  get width(): number {
    return sizes().width
  },
  get height(): number {
    return sizes().screenHeight
  },
  get locale(): string {
    return phone.locale
  },
  get isLargePhoneHeight(): boolean {
    return sizes().height >= NOTCHED_PHONE_HEIGHT
  },
  get isIphoneXOrAbove(): boolean {
    return phone.os === 'ios' && sizes().height >= NOTCHED_PHONE_HEIGHT
  },
  get isAtmosCompatible(): boolean {
    return phone.os === 'ios' && phone.supportsSpatialAudio && Number.parseFloat(phone.osVersion) >= FIRST_IOS_WITH_ATMOS
  },
  get versionString(): string {
    return `Version: ${ENV_NAME === 'PROD' ? '' : `${ENV_NAME} `}${phone.appVersion} (${phone.buildNumber})`
  },
  get appVersion(): string {
    return phone.appVersion
  },
  get buildNumber(): string {
    return phone.buildNumber
  },
  get platform(): 'ios' | 'android' {
    return phone.os
  },
}

/** Not in `deviceInfo`, because the user can change the text size while the app runs. */
export const getFontScale = (): number => phone.fontScale()
