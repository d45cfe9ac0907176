import type {ParamListBase} from '@react-navigation/native'
import {createNativeStackNavigator} from '@react-navigation/native-stack'

/** Every stack of screens is drawn with this one. */
export const NativeStack = createNativeStackNavigator<ParamListBase>()
