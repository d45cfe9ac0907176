import {GestureHandlerRootView} from 'react-native-gesture-handler'

/** Stands around everything that may be swiped. */
export const GestureRoot = GestureHandlerRootView
