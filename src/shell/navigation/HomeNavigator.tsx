import {createBottomTabNavigator} from '@react-navigation/bottom-tabs'
import {useEffect} from 'react'
import {CustomerManager} from '#/accounts/session/CustomerManager'
import {useCarPlayConnected} from '#/car/carplay/connection'
import {BottomTabBlurUnderlay} from '#/catalogue/BottomTabBlurUnderlay'
import {ScreenFrame} from '#/catalogue/ScreenFrame'
import {useIsFirstScreenDrawn} from '#/core/hooks/firstScreen'
import {useIsPainted} from '#/core/hooks/useIsPainted'
import {runAfterInteractions} from '#/core/interactions'
import {setAnalyticsCurrentTab} from '#/data/analytics/origin'
import {SCREEN_BROWSE, SCREEN_EPISODE, SCREEN_HOME, SCREEN_SHOW, type ScreenParams, TAB_HOME, TAB_LIBRARY, TAB_SEARCH, type TabName} from '#/data/screens'
import {useUserId} from '#/data/session/currentUser'
import {getKnownMode, onModeChange} from '#/data/store/actions/appMode'
import {useAppSelector} from '#/data/store/hooks'
import {BrazeContentCardManager} from '#/home/BrazeContentCardManager'
import {CollectionProvider} from '#/home/CollectionProvider'
import {HomeScreen} from '#/home/HomeScreen'
import {WordmarkManager} from '#/home/wordmarks/WordmarkManager'
import {resetTabs} from '#/navigation/rootNavigation'
import {DownloadsManager} from '#/playback/downloads/DownloadsManager'
import {AudioPlayer} from '#/playback/player/view/AudioPlayer'
import {MiniPlayerControls} from '#/playerScreens/mini/MiniPlayerControls'
import {SearchHistoryManager} from '#/search/history/SearchHistoryManager'
import {SettingsManager} from '#/settings/SettingsManager'
import {FavoritesManager} from '#/shows/follow/FavoritesManager'
import {DevMenuModal} from '../devmenu/DevMenuModal'
import {DeferredDeeplinkManager} from '../links/DeferredDeeplinkManager'
import {BottomTabBar} from './BottomTabBar'
import {LibraryNavigator} from './LibraryNavigator'
import {loadedScreen, loadedView} from './loadedView'
import {NativeStack} from './NativeStack'
import {SearchNavigator} from './SearchNavigator'
import {EpisodeScreen, ShowScreen, tabStackOptions} from './tabStack'

const Tabs = createBottomTabNavigator<Pick<ScreenParams, TabName>>()

/** The three tabs over the mini player. The hidden ones are mounted as soon as Home is drawn, so their screens must not poll. */
export function HomeNavigator() {
  // Who signs in later finds the first screen of the start drawn long ago, and waits for the tabs all the same.
  const isPainted = useIsPainted()
  const isHomeDrawn = useIsFirstScreenDrawn() && isPainted
  useEffect(() => {
    // Most listeners go on to a show: its page is here before they press.
    if (isHomeDrawn) runAfterInteractions(ShowScreen.prepare)
  }, [isHomeDrawn])
  useEffect(() => onModeChange(resetTabs), [])
  return (
    <>
      <Tabs.Navigator
        initialRouteName={TAB_HOME}
        backBehavior="history"
        tabBar={BottomTabBar}
        screenLayout={({children}) => <ScreenFrame>{children}</ScreenFrame>}
        screenOptions={({navigation, route}) => {
          if (navigation.isFocused()) setAnalyticsCurrentTab(route.name)
          return {headerShown: false, header: () => null, animation: 'none', lazy: !isHomeDrawn}
        }}
        // The stacks would return to their first screen when the tab on show is pressed.
        screenListeners={({navigation}) => ({tabPress: event => navigation.isFocused() && event.preventDefault()})}
      >
        <Tabs.Screen name={TAB_HOME} component={AppWithPlayer} />
        <Tabs.Screen name={TAB_SEARCH} component={SearchNavigator} />
        <Tabs.Screen name={TAB_LIBRARY} component={LibraryNavigator} />
      </Tabs.Navigator>
      {isHomeDrawn && <MiniPlayerControls />}
    </>
  )
}

// ---- The first tab

const BrowseScreen = loadedScreen(async () => (await import('./later')).BrowseScreen)

const CarPlayRoot = loadedView(async () => (await import('./later')).CarPlayRoot)

/** The head unit starts from its tabs again for another listener, and when children get the phone or give it back. */
function CarPlayConnection() {
  const userId = useUserId()
  const mode = useAppSelector(getKnownMode)
  return useCarPlayConnected().isCarPlayConnected && Boolean(mode) && <CarPlayRoot key={`${userId} ${mode}`} />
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
function AppWithPlayer() {
  // A press on a tab works at once, whatever Home still has to draw.
  if (!useIsPainted()) return <BottomTabBlurUnderlay />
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
