import {useEffect} from 'react'
import {CustomerManager} from '#/accounts/session/CustomerManager'
import {useCarPlayConnected} from '#/car/carplay/connection'
import {runAfterInteractions} from '#/core/interactions'
import {useUserId} from '#/data/session/currentUser'
import {CollectionProvider} from '#/home/CollectionProvider'
import {BrazeContentCardManager} from '#/home/cards/BrazeContentCardManager'
import {HomeScreen} from '#/home/HomeScreen'
import {WordmarkManager} from '#/home/wordmarks/WordmarkManager'
import {SCREEN_BROWSE, SCREEN_EPISODE, SCREEN_HOME, SCREEN_SHOW} from '#/navigation/screens'
import {DownloadsManager} from '#/playback/downloads/DownloadsManager'
import {AudioPlayer} from '#/playback/player/view/AudioPlayer'
import {SearchHistoryManager} from '#/search/history/SearchHistoryManager'
import {SettingsManager} from '#/settings/SettingsManager'
import {FavoritesManager} from '#/shows/follow/FavoritesManager'
import {DevMenuModal} from '../devmenu/DevMenuModal'
import {DeferredDeeplinkManager} from '../links/DeferredDeeplinkManager'
import {loadedView} from './loadedView'
import {NativeStack} from './NativeStack'
import {EpisodeScreen, ShowScreen, tabStackOptions} from './tabStack'

const BrowseScreen = loadedView(async () => (await import('./later')).BrowseScreen)

const CarPlayRoot = loadedView(async () => (await import('#/car/roots')).CarPlayRoot)

/** Each listener's head unit begins anew. */
function CarPlayConnection() {
  const userId = useUserId()
  return useCarPlayConnected().isCarPlayConnected && <CarPlayRoot key={userId} />
}

const AppNavigator = () => (
  <NativeStack.Navigator initialRouteName={SCREEN_HOME} screenOptions={tabStackOptions}>
    <NativeStack.Screen name={SCREEN_HOME} component={HomeScreen} />
    <NativeStack.Screen name={SCREEN_SHOW} component={ShowScreen} />
    <NativeStack.Screen name={SCREEN_EPISODE} component={EpisodeScreen} />
    <NativeStack.Screen name={SCREEN_BROWSE} component={BrowseScreen} />
  </NativeStack.Navigator>
)

/** The Home tab also keeps the managers that live as long as somebody is signed in. */
export function AppWithPlayer() {
  useEffect(() => {
    // Most listeners go on to a show: its page is here before they press.
    runAfterInteractions(ShowScreen.prepare)
  }, [])
  return (
    <CollectionProvider>
      <AudioPlayer />
      <WordmarkManager />
      <DevMenuModal />
      <AppNavigator />
      <CustomerManager />
      <DeferredDeeplinkManager />
      <FavoritesManager />
      <DownloadsManager />
      <SettingsManager />
      <SearchHistoryManager />
      <BrazeContentCardManager />
      <CarPlayConnection />
    </CollectionProvider>
  )
}
