import {createHash, randomBytes, randomUUID} from 'node:crypto'
import {fileURLToPath} from 'node:url'
import type {Loose} from '../engine'
import type {Phone} from '../phone'
import type {StandIns} from '../standIns'

const nothing = () => undefined
const resolvesTo =
  (phone: Phone, value: Loose = null) =>
  () =>
    phone.engine.promise(Promise.resolve(value))

/** Creates an Expo module, which can emit events. */
const expoModule = (phone: Phone, members: object) =>
  Object.assign(new phone.engine.classes.NativeModule(), {__expo_module_name__: undefined, removeListeners: nothing}, members)

const LANDSCAPE = 5

function sensor(phone: Phone) {
  const accelerometer = expoModule(phone, {
    setUpdateInterval: nothing,
    isAvailableAsync: resolvesTo(phone, true),
    getPermissionsAsync: resolvesTo(phone, {granted: true}),
    requestPermissionsAsync: resolvesTo(phone, {granted: true}),
  })
  phone.emitGravity = gravity => phone.engine.enter(() => accelerometer.emit('accelerometerDidUpdate', phone.engine.own(gravity)))
  return accelerometer
}

/** Simulates the permission prompt. The test decides the user's choice. */
function notificationPermissions(phone: Phone) {
  const response = (status: string) => ({
    status,
    granted: status === 'granted',
    canAskAgain: status === 'undetermined',
    expires: 'never',
    ...(phone.os === 'ios' && {ios: {status: status === 'granted' ? 2 : status === 'denied' ? 1 : 0}}),
  })
  return expoModule(phone, {
    getPermissionsAsync: () => resolvesTo(phone, response(phone.permissions.notifications))(),
    requestPermissionsAsync: () => {
      const {permissions, engine} = phone
      if (permissions.notifications !== 'undetermined') return resolvesTo(phone, response(permissions.notifications))()
      phone.cover(true)
      const answer = async () => {
        await new Promise(read => setTimeout(read, 50))
        engine.later(() => phone.cover(false), 50) // after the result
        permissions.notifications = phone.allows ? 'granted' : 'denied'
        return response(permissions.notifications)
      }
      return engine.promise(answer())
    },
  })
}

/** Records URLs and settings that the application opens, without opening them. */
function linking(phone: Phone) {
  const open = (what: string) => {
    phone.opened.push(what)
    return resolvesTo(phone)()
  }
  return {
    addListener: nothing,
    removeListeners: nothing,
    getInitialURL: () => resolvesTo(phone, phone.initialUrl)(),
    canOpenURL: resolvesTo(phone, true),
    openURL: open,
    openSettings: () => open('settings:'),
    sendIntent: open,
  }
}

/** The system's share sheet. Sharing always succeeds. */
const sharing = (phone: Phone) => ({
  getConstants: () => ({}),
  share: ({message}: {message: string}) => {
    phone.opened.push(message)
    return resolvesTo(phone, {action: 'sharedAction'})()
  },
  showShareActionSheetWithOptions: ({url}: {url: string}, _fail: unknown, succeed: (isDone: boolean, where: string) => void) => {
    phone.opened.push(url)
    succeed(true, 'message')
  },
})

/** The date dialog of Android. */
const dateDialog = (phone: Phone) => ({
  open: () =>
    phone.engine.promise(
      new Promise(resolve => {
        phone.pickDate = date => {
          phone.pickDate = undefined
          resolve({action: 'dateSetAction', timestamp: date.getTime(), utcOffset: 0})
        }
      }),
    ),
  dismiss: resolvesTo(phone, true),
})

/** Native modules that need only a few lines. */
export const smallModules: StandIns = {
  ExponentConstants: phone => ({
    name: 'ExponentConstants',
    statusBarHeight: phone.screen.insets.top,
    manifest: undefined,
    executionEnvironment: 'bare',
    isHeadless: false,
    appOwnership: null,
    systemFonts: [],
    getWebViewUserAgentAsync: resolvesTo(phone, 'phone'),
  }),
  ExpoApplication: phone =>
    expoModule(phone, {
      applicationId: 'com.brimola.app',
      applicationName: 'Brimola',
      nativeApplicationVersion: '1.0.0',
      nativeBuildVersion: '1',
      androidId: 'phone-1',
      getIosIdForVendorAsync: resolvesTo(phone, 'phone-1'),
      getInstallationTimeAsync: resolvesTo(phone, 1_700_000_000_000),
    }),
  ExpoAsset: phone => expoModule(phone, {downloadAsync: (_uri: string, hash: string) => phone.engine.promise(Promise.resolve(phone.asset(hash)))}),
  ExpoCrypto: phone =>
    expoModule(phone, {
      randomUUID: () => randomUUID(),
      getRandomValues: (to: Uint8Array) => to.set(randomBytes(to.length)),
      getRandomBase64String: (length: number) => randomBytes(length).toString('base64'),
      digestAsync: undefined, // only in browsers
      digest: (kind: string, to: Uint8Array, data: Uint8Array) => to.set(createHash(kind.replace('-', '').toLowerCase()).update(data).digest()),
      digestStringAsync: (kind: string, text: string, {encoding = 'hex'} = {}) =>
        phone.engine.promise(
          Promise.resolve(
            createHash(kind.replace('-', '').toLowerCase())
              .update(text)
              .digest(encoding as 'hex'),
          ),
        ),
    }),
  ExpoDevice: phone =>
    expoModule(phone, {
      isDevice: true,
      brand: phone.os === 'ios' ? 'Apple' : 'phone',
      manufacturer: phone.os === 'ios' ? 'Apple' : 'phone',
      modelId: null,
      modelName: 'Phone',
      designName: null,
      productName: null,
      deviceName: 'Phone',
      deviceType: 1,
      deviceYearClass: 2024,
      totalMemory: 8e9,
      supportedCpuArchitectures: ['arm64'],
      osName: phone.os === 'ios' ? 'iOS' : 'Android',
      osVersion: phone.os === 'ios' ? '26.0' : '16',
      osBuildId: null,
      osInternalBuildId: null,
      osBuildFingerprint: null,
      platformApiLevel: phone.os === 'android' ? 36 : undefined,
    }),
  ExpoFontLoader: phone =>
    expoModule(phone, {
      loadAsync: (name: string, uri: string) => {
        phone.fonts.add(name, fileURLToPath(uri))
        phone.tree.scheduleLayout()
        return resolvesTo(phone)()
      },
      getLoadedFonts: () => phone.engine.own(phone.fonts.names),
    }),
  ExpoImage: phone =>
    expoModule(phone, {
      Image: class extends phone.engine.classes.SharedRef {},
      configureCache: nothing,
      prefetch: resolvesTo(phone, true),
      clearMemoryCache: resolvesTo(phone, true),
      clearDiskCache: resolvesTo(phone, true),
      getCachePathAsync: resolvesTo(phone),
      loadAsync: (source: Loose) => phone.engine.promise(phone.picture(source.uri).then(({width, height}) => ({width, height, scale: 1, mediaType: null}))),
    }),
  ExpoCryptoAES: phone => expoModule(phone, {EncryptionKey: class {}, SealedData: class {}}),
  AmplitudeReactNative: phone => ({
    getApplicationContext: resolvesTo(phone, {
      version: '1.0.0',
      platform: phone.os === 'ios' ? 'iOS' : 'Android',
      build: '1',
      language: 'en',
      country: 'US',
      osName: phone.os,
      osVersion: '18',
      deviceBrand: 'phone',
      deviceManufacturer: 'phone',
      deviceModel: 'Phone',
      carrier: '',
      adid: '',
      appSetId: '',
      idfv: 'phone-1',
    }),
    getLegacySessionData: resolvesTo(phone, {}),
    getLegacyEvents: resolvesTo(phone, []),
    removeLegacyEvent: nothing,
  }),
  AmplitudeReactNativeConnectivity: phone => ({
    addListener: nothing,
    removeListeners: nothing,
    startConnectivityMonitoring: nothing,
    stopConnectivityMonitoring: nothing,
    getNetworkConnectivityStatus: () => resolvesTo(phone, {isConnected: phone.isOnline})(),
  }),
  ExpoBlur: phone => expoModule(phone, {}),
  ExpoKeepAwake: phone => expoModule(phone, {activate: resolvesTo(phone, true), deactivate: resolvesTo(phone, true), isActivated: resolvesTo(phone, false)}),
  ExpoLinking: phone =>
    expoModule(phone, {
      getLinkingURL: () => phone.lastUrl,
      clearInitialURL() {
        phone.lastUrl = null
      },
    }),
  ExpoLocalization: phone =>
    expoModule(phone, {
      getLocales: () =>
        phone.engine.own([
          {
            languageTag: 'en-US',
            languageCode: 'en',
            regionCode: 'US',
            textDirection: 'ltr',
            digitGroupingSeparator: ',',
            decimalSeparator: '.',
            measurementSystem: 'us',
            currencyCode: 'USD',
            currencySymbol: '$',
            temperatureUnit: 'fahrenheit',
          },
        ]),
      getCalendars: () => phone.engine.own([{calendar: 'gregory', timeZone: 'Europe/Berlin', uses24hourClock: true, firstWeekday: 1}]),
    }),
  ExpoScreenOrientation: phone =>
    expoModule(phone, {
      lockAsync(lock: number) {
        phone.engine.later(() => phone.turnScreen(lock === LANDSCAPE ? 'sideways' : 'upright'))
        return resolvesTo(phone)()
      },
      lockPlatformAsync: resolvesTo(phone),
      getOrientationAsync: resolvesTo(phone, 1),
      getOrientationLockAsync: resolvesTo(phone, 3),
      supportsOrientationLockAsync: resolvesTo(phone, true),
    }),
  ExpoSplashScreen: phone =>
    expoModule(phone, {
      preventAutoHideAsync: resolvesTo(phone, true),
      hide: nothing,
      hideAsync: resolvesTo(phone),
      setOptions: nothing,
      internalPreventAutoHideAsync: resolvesTo(phone),
      internalMaybeHideAsync: resolvesTo(phone),
    }),
  ExpoWebBrowser: phone =>
    expoModule(phone, {
      openBrowserAsync: (url: string) => {
        phone.opened.push(url)
        return resolvesTo(phone, {type: 'opened'})()
      },
      dismissBrowser: resolvesTo(phone),
    }),
  ExpoNotificationPermissionsModule: notificationPermissions,
  // Loaded together with the permissions, but not used.
  ...Object.fromEntries(
    [
      'PushTokenManager',
      'BadgeModule',
      'NotificationCategoriesModule',
      'NotificationPresenter',
      'NotificationScheduler',
      'NotificationsEmitter',
      'NotificationsHandlerModule',
      'BackgroundNotificationTasksModule',
      'NotificationChannelManager',
      'NotificationChannelGroupManager',
      'TopicSubscriptionModule',
    ].map(name => [`Expo${name}`, (phone: Phone) => expoModule(phone, {})]),
  ),
  NotificationsServerRegistrationModule: phone => expoModule(phone, {}),
  ExponentAccelerometer: sensor,
  // Loaded together with the accelerometer, but not used.
  ...Object.fromEntries(
    [
      'ExpoBarometer',
      'ExpoLightSensor',
      'ExponentDeviceMotion',
      'ExponentGyroscope',
      'ExponentMagnetometer',
      'ExponentMagnetometerUncalibrated',
      'ExponentPedometer',
    ].map(name => [name, (phone: Phone) => expoModule(phone, {Gravity: 9.81})]),
  ),
  RNGetRandomValues: () => ({getRandomBase64: (length: number) => randomBytes(length).toString('base64')}),
  RNCSafeAreaContext: phone => {
    const {width, height, insets} = phone.screen
    return {getConstants: () => ({initialWindowMetrics: {insets, frame: {x: 0, y: 0, width, height}}})}
  },
  RNSModule: () => ({}),
  RNSVGSvgViewModule: () => ({toDataURL: nothing}),
  RNSVGRenderableModule: () => ({}),
  LinkingManager: linking,
  IntentAndroid: linking,
  RNCDatePicker: dateDialog,
  // Loaded together with the date picker, but not used.
  ...Object.fromEntries(['RNCTimePicker', 'RNCMaterialDatePicker', 'RNCMaterialTimePicker'].map(name => [name, () => ({})])),
  ShareModule: sharing,
  ActionSheetManager: sharing,
}
