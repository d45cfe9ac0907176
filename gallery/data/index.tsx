import {useEffect, useState} from 'react'
import {AppRegistry} from 'react-native'
import {Provider} from 'react-redux'
import {getUsableConfig} from '#/core/config/remoteConfig'
import {followConsent} from '#/core/consent/consent'
import {backendConfig, IDENTITY_POOL_ENDPOINT, REST_ENDPOINT, SERVICES_URL, USER_POOL_ENDPOINT} from '#/core/env'
import {CONFIG_KEY} from '#/core/storage/keys'
import {getAsyncStorageItem} from '#/core/storage/storage'
import {setConfig} from '#/data/store/slices/config'
import {appStore} from '#/data/store/store'
import {consent} from '#/platform/consent/consent'
import {network} from '#/platform/network/network'
import {services} from '#/platform/services'
import {userPool} from '#/platform/userPool/userPool'
import {Episodes, Heard, Speed} from './Episodes'
import {Listener} from './Listener'
import {Configuration, Network, Reports} from './Surroundings'

// What the layers below the screens know and do, in words. Journeys read this page.

services.configure({url: SERVICES_URL})
network.configure({reachabilityUrl: REST_ENDPOINT})
userPool.configure({
  userPoolId: backendConfig.aws_user_pools_id,
  userPoolWebClientId: backendConfig.aws_user_pools_web_client_id,
  identityPoolId: backendConfig.aws_cognito_identity_pool_id,
  userPoolEndpoint: USER_POOL_ENDPOINT,
  identityPoolEndpoint: IDENTITY_POOL_ENDPOINT,
})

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
AppRegistry.runApplication('data', {rootTag: document.getElementById('root')})
