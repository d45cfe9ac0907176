import {Dimensions} from 'react-native'
import {ENV_NAME} from '#/core/env'
import {phone} from '#/platform/phone/phone'

const NOTCHED_PHONE_HEIGHT = 812
const FIRST_IOS_WITH_ATMOS = 14.8

function measureDevice() {
  const {width, height} = Dimensions.get('window')
  const isIos = phone.os === 'ios'
  const isLargePhoneHeight = height >= NOTCHED_PHONE_HEIGHT
  const environment = ENV_NAME === 'PROD' ? '' : `${ENV_NAME} `
  return {
    width,
    height: phone.screenHeight() ?? height,
    locale: phone.locale,
    isIphoneXOrAbove: isIos && isLargePhoneHeight,
    isLargePhoneHeight,
    versionString: `Version: ${environment}${phone.appVersion} (${phone.buildNumber})`,
    isAtmosCompatible: isIos && Number.parseFloat(phone.osVersion) >= FIRST_IOS_WITH_ATMOS,
    appVersion: phone.appVersion,
    buildNumber: phone.buildNumber,
    platform: phone.os,
  }
}

type DeviceInfo = Readonly<ReturnType<typeof measureDevice>>

let measured: DeviceInfo | undefined
const facts = () => {
  measured ??= measureDevice()
  return measured
}

/** Facts of the device, taken when first read and never again. */
export const deviceInfo: DeviceInfo = {
  get width() {
    return facts().width
  },
  get height() {
    return facts().height
  },
  get locale() {
    return facts().locale
  },
  get isIphoneXOrAbove() {
    return facts().isIphoneXOrAbove
  },
  get isLargePhoneHeight() {
    return facts().isLargePhoneHeight
  },
  get versionString() {
    return facts().versionString
  },
  get isAtmosCompatible() {
    return facts().isAtmosCompatible
  },
  get appVersion() {
    return facts().appVersion
  },
  get buildNumber() {
    return facts().buildNumber
  },
  get platform() {
    return facts().platform
  },
}

/** Follows the listener's text-size setting, which `deviceInfo` does not. */
export const getFontScale = (): number => phone.fontScale()
