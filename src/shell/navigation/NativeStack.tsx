import {createNativeStackNavigator, type NativeStackNavigationOptions} from '@react-navigation/native-stack'
import type {ComponentProps} from 'react'
import {ScreenFrame} from '#/catalogue/ScreenFrame'
import type {ScreenParams} from '#/data/screens'
import {ScreenBoundary} from './ScreenBoundary'

const Stack = createNativeStackNavigator<ScreenParams>()

type NavigatorProps = Omit<ComponentProps<typeof Stack.Navigator>, 'screenOptions'> & {screenOptions?: NativeStackNavigationOptions}

/** Every stack of screens is drawn with this one. */
export const NativeStack = {
  ...Stack,
  Navigator: ({screenOptions, ...props}: NavigatorProps) => (
    <Stack.Navigator
      screenLayout={({children}) => (
        <ScreenFrame>
          <ScreenBoundary>{children}</ScreenBoundary>
        </ScreenFrame>
      )}
      // Screens bring their own header. In a browser the toolkit would load its one to leave it hidden.
      screenOptions={{headerShown: false, header: () => null, ...screenOptions}}
      {...props}
    />
  ),
}
