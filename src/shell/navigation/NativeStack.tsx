import {createNativeStackNavigator} from '@react-navigation/native-stack'
import type {ComponentProps} from 'react'
import {ScreenFrame} from '#/design/catalogue/ScreenFrame'
import type {ScreenParams} from '#/navigation/screens'
import {ScreenBoundary} from './ScreenBoundary'

const Stack = createNativeStackNavigator<ScreenParams>()

/** Every stack of screens is drawn with this one. */
export const NativeStack = {
  ...Stack,
  Navigator: (props: ComponentProps<typeof Stack.Navigator>) => (
    <Stack.Navigator
      screenLayout={({children, navigation}) => (
        <ScreenFrame>
          <ScreenBoundary navigation={navigation}>{children}</ScreenBoundary>
        </ScreenFrame>
      )}
      {...props}
    />
  ),
}
