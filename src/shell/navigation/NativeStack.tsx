import {createNativeStackNavigator, type NativeStackNavigationOptions} from '@react-navigation/native-stack'
import type {ComponentProps} from 'react'
import {ScreenFrame} from '#/catalogue/ScreenFrame'
import type {ScreenParams} from '#/data/screens'
import {ScreenBoundary} from './ScreenBoundary'

const Stack = createNativeStackNavigator<ScreenParams>()

type NavigatorProps = Omit<ComponentProps<typeof Stack.Navigator>, 'screenOptions'> & {screenOptions?: NativeStackNavigationOptions}

/** Use this for every stack: it wraps each screen in an error boundary. */
export const NativeStack = {
  ...Stack,
  Navigator: ({screenOptions, ...props}: NavigatorProps) => (
    <Stack.Navigator
      screenLayout={({children}) => (
        <ScreenFrame>
          <ScreenBoundary>{children}</ScreenBoundary>
        </ScreenFrame>
      )}
      // Screens have their own header. Without `header`, a browser would load the default one just to hide it.
      screenOptions={{headerShown: false, header: () => null, ...screenOptions}}
      {...props}
    />
  ),
}
