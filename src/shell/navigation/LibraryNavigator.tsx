import type {RouteProp} from '@react-navigation/native'
import {SCREEN_EPISODE, SCREEN_SHOW, TAB_LIBRARY_LIBRARY} from '#/data/screens'
import {loadedScreen} from './loadedView'
import {NativeStack} from './NativeStack'
import {EpisodeScreen, ShowScreen, tabStackOptions} from './tabStack'

const MyLibraryScreen = loadedScreen(async () => (await import('./later')).MyLibraryScreen)

/** Passes the tab's parameters to its first screen: they select one of its top tabs. */
export const LibraryNavigator = ({route}: {route: RouteProp<Record<string, object | undefined>>}) => (
  <NativeStack.Navigator screenOptions={tabStackOptions}>
    <NativeStack.Screen name={TAB_LIBRARY_LIBRARY} component={MyLibraryScreen} initialParams={route.params} />
    <NativeStack.Screen name={SCREEN_SHOW} component={ShowScreen} />
    <NativeStack.Screen name={SCREEN_EPISODE} component={EpisodeScreen} />
  </NativeStack.Navigator>
)
