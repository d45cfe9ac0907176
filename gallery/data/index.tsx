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
import {Episodes, Heard, Speed} from './Episodes'
import {Listener} from './Listener'
import {Configuration, Network, Reports} from './Surroundings'

// What the layers below the screens know and do, in words. Journeys read this page.

connectServices()

async function start() {
  appStore.dispatch(setConfig(getUsableConfig(await getAsyncStorageItem(CONFIG_KEY, {}))))
  appStore.dispatch(setConfig({fetchedRemoteConfig: false}))
  await consent.start('', '', 'en', {}, false)
  followConsent()
}

function Page() {
  const [isStarted, setIsStarted] = useState(false)
  const [user, setUser] = useState<string>()
  useEffect(() => void start().then(() => setIsStarted(true)), [])
  if (!isStarted) return null
  return (
    <main>
      <Listener onChange={setUser} />
      {user && <Episodes key={user} />}
      {user && <Heard key={`heard by ${user}`} />}
      {user && <Speed />}
      <Reports />
      <Network />
      <Configuration />
    </main>
  )
}

AppRegistry.registerComponent('data', () => () => (
  <Provider store={appStore}>
    <Page />
  </Provider>
))
runOnPage('data')
