export type Airplay = {useConnected(): boolean; showRoutePicker(o: {prioritizesVideoDevices: boolean}): void}

export type AirplayButtonProps = {tintColor?: string; activeTintColor?: string}
