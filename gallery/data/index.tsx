import {useEffect, useState} from 'react'
import {AppRegistry} from 'react-native'
import {Provider} from 'react-redux'
import {getUsableConfig} from '#/core/config/remoteConfig'
import {connectServices} from '#/core/connectServices'
import {followConsent} from '#/core/consent/consent'
import {CONFIG_KEY} from '#/core/storage/keys'
import {getAsyncStorageItem} from '#/core/storage/storage'
import {setConfig} from '#/data/store/slices/config'
import {appStore} from '#/data/store/store'
import {consent} from '#/platform/consent/consent'
import {runOnPage} from '#/platform/runOnPage'
import {Listener} from './Listener'

// Links a provider's identity to an account, until a screen does. A journey reads this page.

connectServices()

async function start() {
  appStore.dispatch(setConfig(getUsableConfig(await getAsyncStorageItem(CONFIG_KEY, {}))))
  appStore.dispatch(setConfig({fetchedRemoteConfig: false}))
  await consent.start('', '', 'en', {}, false)
  followConsent()
}

function Page() {
  const [isStarted, setIsStarted] = useState(false)
  useEffect(() => void start().then(() => setIsStarted(true)), [])
  if (!isStarted) return null
  return (
    <main>
      <Listener />
    </main>
  )
}

AppRegistry.registerComponent('data', () => () => (
  <Provider store={appStore}>
    <Page />
  </Provider>
))
runOnPage('data')
