import 'expo' // must be first: sets up the loading of lazy chunks and, on phones, of assets
import '#/platform/shareReact' // before the modules that import React
import {AppRegistry} from 'react-native'
import {connectServices} from '#/core/connectServices'
import {warn} from '#/core/logger/logger'
import {enablePenthera} from '#/data/content/media'
import {SCREEN_SET_APP_STATE} from '#/data/store/slices/screen'
import {appStore} from '#/data/store/store'
import {preloadFonts} from '#/design/tokens/loadFonts'
import {goBackInNavigation} from '#/navigation/rootNavigation'
import {startInFrame} from '#/platform/devices/frame'
import {network} from '#/platform/network/network'
import {phone} from '#/platform/phone/phone'
import {runOnPage} from '#/platform/runOnPage'
import {startEngine} from '#/playback/downloads/engineStart'
import {prepareTree} from '#/shell/navigation/RootNavigator'
import {RuntimeConfig} from '#/shell/RuntimeConfig'
import {splashStartup} from '#/shell/startup/splash'

const app = {name: 'brimola', displayName: 'brimola'}

// Checks the network during startup. The result is cached while there is a subscriber, so this one stays until others have subscribed.
const FIRST_CHECK_MS = 10_000
const noop = () => undefined

function start() {
  phone.keepBootSplash()
  connectServices()
  setTimeout(network.onReport(noop), FIRST_CHECK_MS)
  phone.onLowMemory(({appUsed, systemTotal, systemFree, systemUsed}) => warn('Memory Usage (MB)', {appUsed, systemTotal, systemFree, systemUsed}))
  appStore.dispatch({type: SCREEN_SET_APP_STATE, payload: {appState: phone.appState()}})
  if (enablePenthera) startEngine()

  phone.onBack(goBackInNavigation) // registered first, so called last

  // Its requests run while the rest starts.
  const ready = appStore.dispatch(splashStartup(prepareTree))
  preloadFonts()
  AppRegistry.registerComponent(app.name, () => RuntimeConfig)
  runOnPage(app.name, ready)
}

startInFrame(start)
