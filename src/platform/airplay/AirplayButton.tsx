import {VideoAirPlayButton} from 'expo-video'
import type {AirplayButtonProps} from './contract'

export const AirplayButton = ({tintColor, activeTintColor}: AirplayButtonProps) => <VideoAirPlayButton tint={tintColor} activeTint={activeTintColor} />
