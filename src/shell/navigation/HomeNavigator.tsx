import {createBottomTabNavigator} from '@react-navigation/bottom-tabs'
import {useEffect} from 'react'
import {StyleSheet, View} from 'react-native'
import {CustomerManager} from '#/accounts/session/CustomerManager'
import {useCarPlayConnected} from '#/car/carplay/connection'
import {BottomTabBlurUnderlay} from '#/catalogue/BottomTabBlurUnderlay'
import {ScreenFrame} from '#/catalogue/ScreenFrame'
import {useIsFirstScreenRendered} from '#/core/hooks/firstScreen'
import {useIsPainted} from '#/core/hooks/useIsPainted'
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

/** The tabs and the mini player. Hidden tabs are mounted as soon as Home has rendered, so their screens must not poll. */
export function HomeNavigator() {
  // After a later sign-in the first screen counts as rendered already, so also wait for this component's own first paint.
  const isPainted = useIsPainted()
  const isHomeRendered = useIsFirstScreenRendered() && isPainted
  useEffect(() => onModeChange(resetTabs), [])
  return (
    <View style={styles.fill} onStartShouldSetResponderCapture={prepareShowPage}>
      <Tabs.Navigator
        initialRouteName={TAB_HOME}
        backBehavior="history"
        tabBar={BottomTabBar}
        screenLayout={({children}) => <ScreenFrame>{children}</ScreenFrame>}
        screenOptions={({navigation, route}) => {
          if (navigation.isFocused()) setAnalyticsCurrentTab(route.name)
          return {headerShown: false, header: () => null, animation: 'none', lazy: !isHomeRendered}
        }}
        // By default, pressing the focused tab would pop its stack to the first screen.
        screenListeners={({navigation}) => ({tabPress: event => navigation.isFocused() && event.preventDefault()})}
      >
        <Tabs.Screen name={TAB_HOME} component={AppWithPlayer} />
        <Tabs.Screen name={TAB_SEARCH} component={SearchNavigator} />
        <Tabs.Screen name={TAB_LIBRARY} component={LibraryNavigator} />
      </Tabs.Navigator>
      {isHomeRendered && <MiniPlayerControls />}
    </View>
  )
}

/** A touch may be the press of a show's card: evaluates the show page before the finger is up again. Returns false, so that the card gets the touch. */
function prepareShowPage() {
  setTimeout(ShowScreen.prepare)
  return false
}

const styles = StyleSheet.create({fill: {flex: 1}})

// ---- The first tab

const BrowseScreen = loadedScreen(async () => (await import('./later')).BrowseScreen)

const CarPlayRoot = loadedView(async () => (await import('./later')).CarPlayRoot)

/** The key remounts CarPlay with its first lists when the user or kids mode changes. */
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

/** The Home tab also holds the managers that run while a user is signed in. */
function AppWithPlayer() {
  // Paint the tab bar first, so that it responds while Home is still rendering.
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
