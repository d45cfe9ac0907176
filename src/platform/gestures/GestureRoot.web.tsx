import {View} from 'react-native'

/** A browser's gestures need no root, and the first screen not their 0.9 MB of script. */
export const GestureRoot = View
