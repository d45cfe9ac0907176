import type {StyleProp, ViewStyle} from 'react-native'

/** On phones only `AirplayButton` opens the route picker. To open it from another element, overlay that with the button. */
export type Airplay = {useConnected(): boolean; showRoutePicker(o: {prioritizesVideoDevices: boolean}): void}

export type AirplayButtonProps = {tintColor?: string; activeTintColor?: string; style?: StyleProp<ViewStyle>; onOpen?(): void; accessibilityLabel?: string}
