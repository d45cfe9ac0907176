import {useEffect} from 'react'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {Provider} from 'react-redux'
import {trace} from '#/core/logger/logger'
import {appStore} from '#/data/store/store'
import {AccessibilityInfoProvider} from '#/design/accessibility/AccessibilityInfoProvider'
import {ToastProvider} from '#/design/toasts/ToastProvider'
import {AndroidAutoModule, BrimolaAndroidAuto} from '#/platform/androidAuto/androidAuto'
import {phone} from '#/platform/phone/phone'
import {TextRuler} from '#/platform/phone/TextRuler'
import {MediaProvider} from '#/playback/player/view/MediaProvider'
import {ErrorBoundary} from './ErrorBoundary'
import {DeeplinkProvider} from './links/DeeplinkProvider'
import {NotificationProvider} from './links/NotificationProvider'
import {SplashStartupManager} from './startup/SplashStartupManager'

const initialMetrics = {insets: {top: 0, left: 0, right: 0, bottom: 0}, frame: {x: 0, y: 0, width: 0, height: 0}}

/** The root component. The order matters: each provider can use the contexts of those around it. */
export function RuntimeConfig() {
  useEffect(() => {
    if (phone.os === 'android' && AndroidAutoModule.wasAppStartedFromAndroidAuto()) {
      trace('[Android Auto] - App Started from Android Auto - Minimizing')
      BrimolaAndroidAuto.minimizeApp()
    }
    phone.lockOrientation('portrait')
  }, [])

  return (
    <SafeAreaProvider initialMetrics={initialMetrics}>
      <AccessibilityInfoProvider>
        <ErrorBoundary>
          <Provider store={appStore}>
            <ToastProvider>
              <DeeplinkProvider>
                <NotificationProvider>
                  <MediaProvider>
                    <SplashStartupManager />
                  </MediaProvider>
                </NotificationProvider>
              </DeeplinkProvider>
            </ToastProvider>
          </Provider>
        </ErrorBoundary>
      </AccessibilityInfoProvider>
      <TextRuler />
    </SafeAreaProvider>
  )
}
