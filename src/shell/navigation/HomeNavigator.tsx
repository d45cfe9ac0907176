import {createBottomTabNavigator} from '@react-navigation/bottom-tabs'
import {setAnalyticsCurrentTab} from '#/core/analytics/origin'
import {useIsPainted} from '#/core/hooks/useIsPainted'
import {ScreenFrame} from '#/design/catalogue/ScreenFrame'
import {type ScreenParams, TAB_HOME, TAB_LIBRARY, TAB_SEARCH, type TabName} from '#/navigation/screens'
import {MiniPlayerControls} from '#/player_screens/mini/MiniPlayerControls'
import {AppWithPlayer} from './AppWithPlayer'
import {BottomTabBar} from './BottomTabBar'
import {LibraryNavigator} from './LibraryNavigator'
import {SearchNavigator} from './SearchNavigator'

const Tabs = createBottomTabNavigator<Pick<ScreenParams, TabName>>()

/** The three tabs over the mini player. The hidden ones are mounted right after the first frame, so their screens must not poll. */
export function HomeNavigator() {
  const isPainted = useIsPainted()
  return (
    <>
      <Tabs.Navigator
        initialRouteName={TAB_HOME}
        backBehavior="history"
        tabBar={BottomTabBar}
        screenLayout={({children}) => <ScreenFrame>{children}</ScreenFrame>}
        screenOptions={({navigation, route}) => {
          if (navigation.isFocused()) setAnalyticsCurrentTab(route.name)
          return {headerShown: false, animation: 'none', lazy: !isPainted}
        }}
        // The stacks would return to their first screen when the tab on show is pressed.
        screenListeners={({navigation}) => ({tabPress: event => navigation.isFocused() && event.preventDefault()})}
      >
        <Tabs.Screen name={TAB_HOME} component={AppWithPlayer} />
        <Tabs.Screen name={TAB_SEARCH} component={SearchNavigator} />
        <Tabs.Screen name={TAB_LIBRARY} component={LibraryNavigator} />
      </Tabs.Navigator>
      {isPainted && <MiniPlayerControls />}
    </>
  )
}
