import {SCREEN_EPISODE, SCREEN_SEARCH, SCREEN_SEARCH_COLLECTION, SCREEN_SHOW} from '#/data/screens'
import {loadedScreen} from './loadedView'
import {NativeStack} from './NativeStack'
import {EpisodeScreen, ShowScreen, tabStackOptions} from './tabStack'

const SearchScreen = loadedScreen(async () => (await import('./later')).SearchScreen)
const CollectionScreen = loadedScreen(async () => (await import('./later')).CollectionScreen)

export const SearchNavigator = () => (
  <NativeStack.Navigator screenOptions={tabStackOptions}>
    <NativeStack.Screen name={SCREEN_SEARCH} component={SearchScreen} />
    <NativeStack.Screen name={SCREEN_SHOW} component={ShowScreen} />
    <NativeStack.Screen name={SCREEN_EPISODE} component={EpisodeScreen} />
    <NativeStack.Screen name={SCREEN_SEARCH_COLLECTION} component={CollectionScreen} />
  </NativeStack.Navigator>
)
