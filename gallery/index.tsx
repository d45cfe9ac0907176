import {NavigationContainer} from '@react-navigation/native'
import {AppRegistry} from 'react-native'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {Provider} from 'react-redux'
import {appStore} from '#/data/store/store'
import {AccessibilityInfoProvider} from '#/design/accessibility/AccessibilityInfoProvider'
import {ToastProvider} from '#/design/toasts/ToastProvider'
import {devices} from '#/platform/devices/devices'
import {runOnPage} from '#/platform/runOnPage'
import {Gallery} from './Gallery'

// URL parameters: ?section=dialogs shows one chapter, &font=1.5, &bold=1 and &os=ios set the device settings.
const params = new URLSearchParams(location.search)
devices?.phone.set({font: Number(params.get('font') ?? 1), bold: params.has('bold')})

const Page = () => (
  <SafeAreaProvider>
    <AccessibilityInfoProvider defaultBoldTextEnabled={params.has('bold')}>
      <Provider store={appStore}>
        <ToastProvider>
          <NavigationContainer documentTitle={{enabled: false}}>
            <Gallery chapter={params.get('section')} />
          </NavigationContainer>
        </ToastProvider>
      </Provider>
    </AccessibilityInfoProvider>
  </SafeAreaProvider>
)

AppRegistry.registerComponent('gallery', () => Page)
runOnPage('gallery')
