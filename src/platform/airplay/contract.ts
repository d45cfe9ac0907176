import type {StyleProp, ViewStyle} from 'react-native'

/** On phones the chooser opens by its own button alone: lay that over whatever else is to open it. */
export type Airplay = {useConnected(): boolean; showRoutePicker(o: {prioritizesVideoDevices: boolean}): void}

export type AirplayButtonProps = {tintColor?: string; activeTintColor?: string; style?: StyleProp<ViewStyle>; onOpen?(): void; accessibilityLabel?: string}
