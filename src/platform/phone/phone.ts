import {reloadAppAsync} from 'expo'
import * as Application from 'expo-application'
import * as Device from 'expo-device'
import {getCalendars, getLocales} from 'expo-localization'
import * as ScreenOrientation from 'expo-screen-orientation'
import * as SplashScreen from 'expo-splash-screen'
import {AccessibilityInfo, BackHandler, DevSettings, Dimensions, PixelRatio, Platform, AppState as SystemAppState} from 'react-native'
import type {AppState, Phone} from './contract'
import {measureText} from './textMeasure'
import {onTurned} from './turned'

const apiLevel = Device.platformApiLevel ?? 0

// The state is unknown while the application starts in the foreground.
const toAppState = (state?: string | null): AppState => (state === 'background' || state === 'inactive' ? state : 'active')

export const phone: Phone = {
  os: Platform.OS === 'ios' ? 'ios' : 'android',
  osVersion: Device.osVersion ?? '',
  apiLevel,
  model: Device.modelName ?? '',
  appVersion: Application.nativeApplicationVersion ?? '',
  buildNumber: Application.nativeBuildVersion ?? '',
  get locale() {
    const {languageCode, regionCode} = getLocales()[0] ?? {}
    return [languageCode ?? 'en', regionCode].filter(Boolean).join('_')
  },
  get timeZone() {
    return getCalendars()[0]?.timeZone ?? 'UTC'
  },
  // From this API level on, the window's height excludes the system bars, though the application renders under them.
  screenHeight: () => (apiLevel >= 35 ? Dimensions.get('screen').height : null),
  fontScale: () => PixelRatio.getFontScale(),
  nativeAnimations: true,
  scalesText: true,
  measureText,
  boldText: () => (Platform.OS === 'ios' ? AccessibilityInfo.isBoldTextEnabled() : Promise.resolve(false)),
  onBoldText(cb) {
    const subscription = AccessibilityInfo.addEventListener('boldTextChanged', cb)
    return () => subscription.remove()
  },
  announce: text => AccessibilityInfo.announceForAccessibilityWithOptions(text, {queue: true}),
  appState: () => toAppState(SystemAppState.currentState),
  onAppState(cb) {
    const subscription = SystemAppState.addEventListener('change', state => cb(toAppState(state)))
    return () => subscription.remove()
  },
  memory: async () => null, // none of our packages reports the memory usage
  onLowMemory(cb) {
    const subscription = SystemAppState.addEventListener('memoryWarning', () => cb({}))
    return () => subscription.remove()
  },
  onBack(cb) {
    const subscription = BackHandler.addEventListener('hardwareBackPress', cb)
    return () => subscription.remove()
  },
  lockOrientation(to) {
    const lock = to === 'portrait' ? ScreenOrientation.OrientationLock.PORTRAIT_UP : ScreenOrientation.OrientationLock.LANDSCAPE
    ScreenOrientation.lockAsync(lock).catch(() => undefined) // rejected on a tablet in split screen
  },
  autoRotate: async () => true,
  onTurned,
  isBackgroundRestricted: async () => false,
  supportsSpatialAudio: false, // needs a native module
  spatialAudio: async () => false,
  onSpatialAudio: () => () => undefined,
  restart: () => void reloadAppAsync(),
  keepBootSplash: () => void SplashScreen.preventAutoHideAsync(),
  hideBootSplash: () => SplashScreen.hide(),
  // Only development builds have such a menu, and the module behind it.
  addDevMenuItem: (title, run) => __DEV__ && DevSettings.addMenuItem(title, run),
}
