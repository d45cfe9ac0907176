import type {Loose} from '../engine'
import type {Phone} from '../phone'
import type {StandIns} from '../standIns'

const nothing = () => undefined
/** The members of every module that emits events. */
const events = {addListener: nothing, removeListeners: nothing}

const version = {major: 0, minor: 88, patch: 2, prerelease: null}

export function sizes(phone: Phone) {
  const {width, height, fontScale} = phone.screen
  const inPoints = {width, height, scale: 3, fontScale}
  const inPixels = {width: width * 3, height: height * 3, scale: 3, fontScale, densityDpi: 480}
  return phone.os === 'ios' ? {window: inPoints, screen: inPoints} : {windowPhysicalPixels: inPixels, screenPhysicalPixels: inPixels}
}

const respondWith =
  <T>(phone: Phone, read: () => T) =>
  (callback: (value: T) => void) =>
    void phone.engine.later(() => callback(read()))

/** React Native's own modules. */
export const toolkit: StandIns = {
  NativeReactNativeFeatureFlagsCxx: () => new Proxy({}, {has: () => true}), // the script has defaults for all flags
  NativeMicrotasksCxx: phone => ({queueMicrotask: (run: () => void) => phone.engine.global.Promise.resolve().then(() => phone.engine.enter(run))}),
  NativePerformanceCxx: () => ({
    now: () => performance.now(),
    timeOrigin: () => performance.timeOrigin,
    reportMark: nothing,
    reportMeasure: nothing,
    getMarkTime: nothing,
    clearMarks: nothing,
    clearMeasures: nothing,
  }),
  NativeIdleCallbacksCxx: phone => ({
    requestIdleCallback: (run: (deadline: object) => void) => phone.engine.later(() => run({didTimeout: false, timeRemaining: () => 50}), 1),
    cancelIdleCallback: (id: number) => phone.engine.cancel(id),
  }),
  NativeDOMCxx: phone => ({
    ...phone.tree.measures(),
    setNativeProps: phone.tree.binding().setNativeProps,
    linkRootNode: () => null,
    isConnected: (node: Loose) => node.family.shown !== null,
    getParentNode: (node: Loose) => node.family.parent?.handle ?? null,
    getChildNodes: (node: Loose) => node.family.shown?.children.map((child: Loose) => child.family.handle) ?? [],
  }),
  ExceptionsManager: phone => ({
    ...events,
    reportException: ({message, stack, isFatal}: Loose) => {
      const where = stack.slice(0, 8).map((at: Loose) => `    at ${at.methodName} (${at.file}:${at.lineNumber}:${at.column})`)
      if (isFatal) phone.fault([message, ...where].join('\n'))
      else phone.engine.log.push({level: 'error', text: message})
    },
  }),
  SourceCode: phone => ({getConstants: () => ({scriptURL: phone.os === 'ios' ? 'file:///app/main.jsbundle' : 'assets://index.android.bundle'})}),
  PlatformConstants: phone => ({
    getConstants: () =>
      phone.os === 'ios'
        ? {
            isTesting: false,
            reactNativeVersion: version,
            forceTouchAvailable: false,
            osVersion: '26.0',
            systemName: 'iOS',
            interfaceIdiom: 'phone',
            isMacCatalyst: false,
          }
        : {
            isTesting: false,
            reactNativeVersion: version,
            Version: 36,
            Release: '16',
            Serial: 'unknown',
            Fingerprint: 'phone',
            Model: 'Phone',
            uiMode: 'normal',
            Brand: 'phone',
            Manufacturer: 'phone',
          },
  }),
  DevSettings: () => ({}), // loaded, but not used in a production build
  DeviceInfo: phone => ({getConstants: () => ({Dimensions: sizes(phone), isEdgeToEdge: phone.os === 'android'})}),
  AppState: phone => ({
    ...events,
    getConstants: () => ({initialAppState: phone.appState}),
    getCurrentAppState: respondWith(phone, () => ({app_state: phone.appState})),
  }),
  Appearance: () => ({...events, getColorScheme: () => 'light', setColorScheme: nothing}),
  I18nManager: () => ({
    getConstants: () => ({isRTL: false, doLeftAndRightSwapInRTL: true, localeIdentifier: 'en_US'}),
    allowRTL: nothing,
    forceRTL: nothing,
    swapLeftAndRightInRTL: nothing,
  }),
  StatusBarManager: phone => ({
    ...events,
    getConstants: () => ({HEIGHT: phone.screen.insets.top, DEFAULT_BACKGROUND_COLOR: 0}),
    getHeight: respondWith(phone, () => ({height: phone.screen.insets.top})),
    setStyle(style: string) {
      phone.statusBar.isLight = style === 'light-content'
    },
    setHidden(isHidden: boolean) {
      phone.statusBar.isHidden = isHidden
    },
    setColor: nothing,
    setTranslucent: nothing,
    setNetworkActivityIndicatorVisible: nothing,
  }),
  ImageLoader: phone => {
    const size = (uri: string) =>
      phone.engine.promise(phone.picture(uri).then(({width, height}) => (phone.os === 'ios' ? phone.engine.own([width, height]) : {width, height})))
    const loaded = (uri: string) => phone.engine.promise(phone.picture(uri).then(() => true))
    return {
      getConstants: () => ({}),
      getSize: size,
      getSizeWithHeaders: size,
      prefetchImage: loaded,
      prefetchImageWithMetadata: loaded,
      queryCache: () => phone.engine.promise(Promise.resolve({})),
      abortRequest: nothing,
    }
  },
  ModalManager: () => ({...events}),
  FrameRateLogger: () => ({setGlobalOptions: nothing, setContext: nothing, beginScroll: nothing, endScroll: nothing}),
  SoundManager: () => ({playTouchSound: nothing}),
  KeyboardObserver: () => ({...events}),
  DeviceEventManager: phone => ({invokeDefaultBackPressHandler: () => phone.turnTo('background')}),
  SettingsManager: () => ({getConstants: () => ({settings: {}}), setValues: nothing, deleteValues: nothing}),
  AccessibilityInfo: phone => ({
    isReduceMotionEnabled: respondWith(phone, () => false),
    isInvertColorsEnabled: respondWith(phone, () => false),
    isHighTextContrastEnabled: respondWith(phone, () => false),
    isGrayscaleEnabled: respondWith(phone, () => false),
    isTouchExplorationEnabled: respondWith(phone, () => false),
    isAccessibilityServiceEnabled: respondWith(phone, () => false),
    setAccessibilityFocus: nothing,
    announceForAccessibility: (text: string) => void phone.announced.push(text),
  }),
  AccessibilityManager: phone => ({
    ...events,
    getCurrentBoldTextState: respondWith(phone, () => false),
    getCurrentGrayscaleState: respondWith(phone, () => false),
    getCurrentInvertColorsState: respondWith(phone, () => false),
    getCurrentReduceMotionState: respondWith(phone, () => false),
    getCurrentReduceTransparencyState: respondWith(phone, () => false),
    getCurrentVoiceOverState: respondWith(phone, () => false),
    setAccessibilityContentSizeMultipliers: nothing,
    setAccessibilityFocus: nothing,
    announceForAccessibility: (text: string) => void phone.announced.push(text),
    announceForAccessibilityWithOptions: (text: string) => void phone.announced.push(text),
  }),
  AlertManager: phone => ({
    alertWithArgs({title, message, buttons}: Loose, callback: (id: number, value: string) => void) {
      if (phone.appState === 'background') return // its window finds no scene, and never appears
      phone.dialogs.push({
        title,
        message,
        buttons: (buttons ?? []).map((button: Loose) => {
          const [id, text] = Object.entries(button)[0] as [string, string]
          return {text, press: () => callback(Number(id), '')}
        }),
      })
    },
  }),
  DialogManagerAndroid: phone => {
    let closeOpen: (() => void) | undefined
    return {
      getConstants: () => ({buttonClicked: 'buttonClicked', dismissed: 'dismissed', buttonPositive: -1, buttonNegative: -2, buttonNeutral: -3}),
      /** Closes the open alert. Shows none from the background, neither then nor later. */
      showAlert: (
        {title, message, buttonPositive, buttonNegative, buttonNeutral}: Loose,
        _fail: unknown,
        callback: (action: string, button?: number) => void,
      ) => {
        if (phone.appState === 'background') return
        closeOpen?.()
        const press = (button: number) => () => {
          closeOpen = undefined
          callback('buttonClicked', button)
        }
        const buttons = [
          {text: buttonNeutral, press: press(-3)},
          {text: buttonNegative, press: press(-2)},
          {text: buttonPositive, press: press(-1)},
        ].filter(({text}) => text)
        const dialog = {title, message, buttons}
        phone.dialogs.push(dialog)
        closeOpen = () => {
          phone.dialogs = phone.dialogs.filter(other => other !== dialog)
          callback('dismissed')
        }
      },
    }
  },
}
