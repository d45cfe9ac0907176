import {createNativeStackNavigator} from '@react-navigation/native-stack'
import type {ScreenParams} from '#/navigation/screens'

/** Every stack of screens is drawn with this one. */
export const NativeStack = createNativeStackNavigator<ScreenParams>()
