import {createHash, randomBytes, randomUUID} from 'node:crypto'
import {fileURLToPath} from 'node:url'
import type {Loose} from '../engine'
import type {Phone} from '../phone'
import type {StandIns} from '../standIns'

const nothing = () => undefined
const done =
  (phone: Phone, value: Loose = null) =>
  () =>
    phone.engine.promise(Promise.resolve(value))

/** A kit's module: it can tell the script of things. */
const kit = (phone: Phone, members: object) =>
  Object.assign(new phone.engine.classes.NativeModule(), {__expo_module_name__: undefined, removeListeners: nothing}, members)

const LANDSCAPE = 5

function sensor(phone: Phone) {
  const accelerometer = kit(phone, {
    setUpdateInterval: nothing,
    isAvailableAsync: done(phone, true),
    getPermissionsAsync: done(phone, {granted: true}),
    requestPermissionsAsync: done(phone, {granted: true}),
  })
  phone.feel = gravity => phone.engine.enter(() => accelerometer.emit('accelerometerDidUpdate', phone.engine.own(gravity)))
  return accelerometer
}

/** Asks the listener, who has been told what to answer. */
function notificationPermissions(phone: Phone) {
  const answer = (status: string) => ({
    status,
    granted: status === 'granted',
    canAskAgain: status === 'undetermined',
    expires: 'never',
    ios: {status: status === 'granted' ? 2 : status === 'denied' ? 1 : 0},
    android: {},
  })
  return kit(phone, {
    getPermissionsAsync: () => done(phone, answer(phone.permissions.notifications))(),
    requestPermissionsAsync: () => {
      if (phone.permissions.notifications === 'undetermined') phone.permissions.notifications = phone.allows ? 'granted' : 'denied'
      return done(phone, answer(phone.permissions.notifications))()
    },
  })
}

/** What leads out of the application is noted and goes nowhere. */
function leaving(phone: Phone) {
  const open = (what: string) => {
    phone.opened.push(what)
    return done(phone)()
  }
  return {
    addListener: nothing,
    removeListeners: nothing,
    getInitialURL: () => done(phone, phone.openedBy)(),
    canOpenURL: done(phone, true),
    openURL: open,
    openSettings: () => open('settings:'),
    sendIntent: open,
  }
}

/** The system's share sheet, which takes whatever it gets. */
const sharing = (phone: Phone) => ({
  getConstants: () => ({}),
  share: ({message}: {message: string}) => {
    phone.opened.push(message)
    return done(phone, {action: 'sharedAction'})()
  },
  showShareActionSheetWithOptions: ({url}: {url: string}, _fail: unknown, succeed: (isDone: boolean, where: string) => void) => {
    phone.opened.push(url)
    succeed(true, 'message')
  },
})

/** Kits whose part in a journey is small. */
export const kits: StandIns = {
  ExponentConstants: phone => ({
    name: 'ExponentConstants',
    statusBarHeight: phone.screen.insets.top,
    manifest: undefined,
    executionEnvironment: 'bare',
    isHeadless: false,
    appOwnership: null,
    systemFonts: [],
    getWebViewUserAgentAsync: done(phone, 'phone'),
  }),
  ExpoApplication: phone =>
    kit(phone, {
      applicationId: 'com.brimola.app',
      applicationName: 'Brimola',
      nativeApplicationVersion: '1.0.0',
      nativeBuildVersion: '1',
      androidId: 'phone-1',
      getIosIdForVendorAsync: done(phone, 'phone-1'),
      getInstallationTimeAsync: done(phone, 1_700_000_000_000),
    }),
  ExpoAsset: phone => kit(phone, {downloadAsync: (_uri: string, hash: string) => phone.engine.promise(Promise.resolve(phone.asset(hash)))}),
  ExpoCrypto: phone =>
    kit(phone, {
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
    kit(phone, {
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
      osVersion: phone.os === 'ios' ? '18.0' : '16',
      osBuildId: null,
      osInternalBuildId: null,
      osBuildFingerprint: null,
      platformApiLevel: phone.os === 'android' ? 36 : undefined,
    }),
  ExpoFontLoader: phone =>
    kit(phone, {
      loadAsync: (name: string, uri: string) => {
        phone.fonts.add(name, fileURLToPath(uri))
        phone.tree.scheduleLayout()
        return done(phone)()
      },
      getLoadedFonts: () => phone.engine.own(phone.fonts.names),
    }),
  ExpoImage: phone =>
    kit(phone, {
      Image: class extends phone.engine.classes.SharedRef {},
      configureCache: nothing,
      prefetch: done(phone, true),
      clearMemoryCache: done(phone, true),
      clearDiskCache: done(phone, true),
      getCachePathAsync: done(phone),
      loadAsync: (source: Loose) => phone.engine.promise(phone.picture(source.uri).then(({width, height}) => ({width, height, scale: 1, mediaType: null}))),
    }),
  ExpoCryptoAES: phone => kit(phone, {EncryptionKey: class {}, SealedData: class {}}),
  AmplitudeReactNative: phone => ({
    getApplicationContext: done(phone, {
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
    getLegacySessionData: done(phone, {}),
    getLegacyEvents: done(phone, []),
    removeLegacyEvent: nothing,
  }),
  AmplitudeReactNativeConnectivity: phone => ({
    addListener: nothing,
    removeListeners: nothing,
    startConnectivityMonitoring: nothing,
    stopConnectivityMonitoring: nothing,
    getNetworkConnectivityStatus: () => done(phone, {isConnected: phone.isOnline})(),
  }),
  ExpoBlur: phone => kit(phone, {}),
  ExpoKeepAwake: phone => kit(phone, {activate: done(phone, true), deactivate: done(phone, true), isActivated: done(phone, false)}),
  ExpoLinking: phone => kit(phone, {getLinkingURL: () => phone.openedBy, clearInitialURL: nothing}),
  ExpoLocalization: phone =>
    kit(phone, {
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
    kit(phone, {
      lockAsync(lock: number) {
        phone.engine.later(() => phone.turnScreen(lock === LANDSCAPE ? 'sideways' : 'upright'))
        return done(phone)()
      },
      lockPlatformAsync: done(phone),
      getOrientationAsync: done(phone, 1),
      getOrientationLockAsync: done(phone, 3),
      supportsOrientationLockAsync: done(phone, true),
    }),
  ExpoSplashScreen: phone =>
    kit(phone, {
      preventAutoHideAsync: done(phone, true),
      hide: nothing,
      hideAsync: done(phone),
      setOptions: nothing,
      internalPreventAutoHideAsync: done(phone),
      internalMaybeHideAsync: done(phone),
    }),
  ExpoWebBrowser: phone =>
    kit(phone, {
      openBrowserAsync: (url: string) => {
        phone.opened.push(url)
        return done(phone, {type: 'opened'})()
      },
      dismissBrowser: done(phone),
    }),
  ExpoNotificationPermissionsModule: notificationPermissions,
  // Loaded with the permissions, and not asked for anything.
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
    ].map(name => [`Expo${name}`, (phone: Phone) => kit(phone, {})]),
  ),
  NotificationsServerRegistrationModule: phone => kit(phone, {}),
  ExponentAccelerometer: sensor,
  // Loaded with it, and not asked for anything.
  ...Object.fromEntries(
    [
      'ExpoBarometer',
      'ExpoLightSensor',
      'ExponentDeviceMotion',
      'ExponentGyroscope',
      'ExponentMagnetometer',
      'ExponentMagnetometerUncalibrated',
      'ExponentPedometer',
    ].map(name => [name, (phone: Phone) => kit(phone, {Gravity: 9.81})]),
  ),
  RNGetRandomValues: () => ({getRandomBase64: (length: number) => randomBytes(length).toString('base64')}),
  RNCSafeAreaContext: phone => {
    const {width, height, insets} = phone.screen
    return {getConstants: () => ({initialWindowMetrics: {insets, frame: {x: 0, y: 0, width, height}}})}
  },
  RNSModule: () => ({}),
  RNSVGSvgViewModule: () => ({toDataURL: nothing}),
  RNSVGRenderableModule: () => ({}),
  LinkingManager: leaving,
  IntentAndroid: leaving,
  ShareModule: sharing,
  ActionSheetManager: sharing,
}
