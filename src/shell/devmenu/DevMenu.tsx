import {useContext, useState} from 'react'
import {deviceInfo} from '#/core/deviceInfo'
import {consoleWarn, errorText, warn} from '#/core/logger/logger'
import {DEV_MENU_MODAL_KEY} from '#/core/names/modalKeys'
import {clearAsyncStorage, getAllAsyncStorageKeys} from '#/core/storage/storage'
import {fetchAudioHostToken} from '#/data/api/customer'
import {removeModal} from '#/data/modal/modal'
import {DEBUG_TOKEN} from '#/data/session/freshUser'
import {moduleState} from '#/data/session/signOutHooks'
import {useAppDispatch} from '#/data/store/hooks'
import {type DialogButton, DialogModal} from '#/design/DialogModal'
import {showToast} from '#/design/toasts/showToast'
import {getNewReleases} from '#/playback/downloads/newReleases'
import {DEV_MENU_TITLE} from './title'
import {UtilContext, UtilProvider} from './UtilProvider'

const twoLines = {height: 'auto', paddingVertical: 8, marginBottom: 25} as const

type Page = {header: string; body: string; buttons: DialogButton[]}
type PageName = 'main' | 'test' | 'log'

/** The menu reopens on the page where it was closed. */
const lastPage = moduleState<PageName>('device', () => 'main')

export const DevMenu = () => (
  <UtilProvider>
    <Pages />
  </UtilProvider>
)

function Pages() {
  const dispatch = useAppDispatch()
  const {state} = useContext(UtilContext)
  const [page, setPage] = useState(lastPage.value)
  const goTo = (next: PageName) => () => {
    lastPage.value = next
    setPage(next)
  }
  const close = () => dispatch(removeModal(DEV_MENU_MODAL_KEY))
  const back = {text: 'Back', onPress: goTo('main')}

  const pages: Record<PageName, Page> = {
    main: {
      header: DEV_MENU_TITLE,
      body: deviceInfo.versionString,
      buttons: [
        {text: 'Test App', onPress: goTo('test')},
        {text: 'App States', onPress: goTo('log')},
        {text: 'Clear Async', onPress: () => void clearStore().then(isClear => isClear && close())},
      ],
    },
    test: {
      header: 'Test Menu',
      body: '',
      buttons: [
        {text: 'Test ADL', onPress: () => void dispatch(getNewReleases({devBypass: true}))},
        {text: 'Test AudioHost', onPress: () => void fetchAudioHostToken()},
        {text: 'Override Token w/ Past Expiry Date', onPress: () => expireToken({ago: 1000, clockDrift: 0}), style: twoLines},
        {text: 'Override Token w/ Bad Expiry Offset by ClockDrift', onPress: () => expireToken({ago: 3600, clockDrift: 3500}), style: twoLines},
        back,
      ],
    },
    // Only to the local console, never to the log service: the state contains personal data.
    log: {
      header: 'Log App State Menu',
      body: '',
      buttons: [
        {text: 'Log State', onPress: () => consoleWarn('State', state)},
        {text: 'Log Async', onPress: () => void getAllAsyncStorageKeys().then(keys => consoleWarn('Key-value store', keys))},
        {text: 'Log AudioHost token', onPress: () => void fetchAudioHostToken().then(found => consoleWarn('AudioHost token', found ? 'received' : 'none'))},
        back,
      ],
    },
  }
  return <DialogModal {...pages[page]} onClose={close} />
}

async function clearStore(): Promise<boolean> {
  try {
    await clearAsyncStorage()
  } catch (failure) {
    warn('Clear Async', {error: errorText(failure)})
    return false
  }
  showToast({type: 'success', text: "The application's key-value store was cleared.", key: 'clear_async_storage'})
  return true
}

/** Makes the next check of the access token find it expired. Later checks use the real token again. */
function expireToken({ago, clockDrift}: {ago: number; clockDrift: number}) {
  const now = Date.now() / 1000
  const exp = now - ago
  Object.assign(DEBUG_TOKEN, {exp, clockDrift, useDebugToken: true})
  showToast({type: 'success', text: `Current Time: ${now} Expired Time: ${exp}`, key: 'token_test'})
}
