import {VideoAirPlayButton} from 'expo-video'
import type {AirplayButtonProps} from './contract'

export const AirplayButton = ({tintColor, activeTintColor, style, onOpen, accessibilityLabel}: AirplayButtonProps) => (
  <VideoAirPlayButton
    tint={tintColor}
    activeTint={activeTintColor}
    style={[{width: 30, height: 30}, style]}
    onBeginPresentingRoutes={onOpen}
    accessible
    accessibilityRole="button"
    accessibilityLabel={accessibilityLabel}
  />
)
