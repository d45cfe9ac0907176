import {createBottomTabNavigator} from '@react-navigation/bottom-tabs'
import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {setAnalyticsCurrentTab} from '#/core/analytics/origin'
import {TAB_HOME, TAB_LIBRARY, TAB_SEARCH} from '#/core/names/tabs'
import {useAppSelector} from '#/data/store/hooks'
import {ImportantForAccessibility} from '#/design/accessibility/vocabulary'
import {phone} from '#/platform/phone/phone'
import {MiniPlayerControls} from '#/player_screens/mini/MiniPlayerControls'
import {AppWithPlayer} from './AppWithPlayer'
import {BottomTabBar} from './BottomTabBar'
import {LibraryNavigator} from './LibraryNavigator'
import {SearchNavigator} from './SearchNavigator'

const Tabs = createBottomTabNavigator()

/** The three tabs over the mini player. All are mounted from the start, so hidden screens must not poll. */
export function HomeNavigator() {
  return (
    <HiddenBehindPlayer>
      <Tabs.Navigator
        initialRouteName={TAB_HOME}
        backBehavior="history"
        tabBar={BottomTabBar}
        screenOptions={({navigation, route}) => {
          if (navigation.isFocused()) setAnalyticsCurrentTab(route.name)
          return {headerShown: false, animation: 'none', lazy: false}
        }}
        // The stacks would return to their first screen when the tab on show is pressed.
        screenListeners={({navigation}) => ({tabPress: event => navigation.isFocused() && event.preventDefault()})}
      >
        <Tabs.Screen name={TAB_HOME} component={AppWithPlayer} />
        <Tabs.Screen name={TAB_SEARCH} component={SearchNavigator} />
        <Tabs.Screen name={TAB_LIBRARY} component={LibraryNavigator} />
      </Tabs.Navigator>
      <MiniPlayerControls />
    </HiddenBehindPlayer>
  )
}

/** On Android the player's sheet does not hide what lies under it from accessibility services by itself. */
function HiddenBehindPlayer({children}: {children: ReactNode}) {
  const playerVisible = useAppSelector(state => state.audioPlayer.playerVisible)
  if (phone.os === 'ios') return children
  return (
    <View
      style={styles.fill}
      importantForAccessibility={playerVisible ? ImportantForAccessibility.NO_HIDE_DESCENDANTS : ImportantForAccessibility.YES}
      aria-hidden={playerVisible}
    >
      {children}
    </View>
  )
}

const styles = StyleSheet.create({fill: {width: '100%', height: '100%'}})
