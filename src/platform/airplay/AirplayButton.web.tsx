import {Pressable} from 'react-native'
import {airplay} from './airplay'
import type {AirplayButtonProps} from './contract'

const SCREEN = 'M6 18H4.5A2.5 2.5 0 012 15.5v-9A2.5 2.5 0 014.5 4h15A2.5 2.5 0 0122 6.5v9a2.5 2.5 0 01-2.5 2.5H18'

export function AirplayButton({tintColor = '#007aff', activeTintColor = tintColor, style, onOpen, accessibilityLabel = 'AirPlay'}: AirplayButtonProps) {
  const color = airplay.useConnected() ? activeTintColor : tintColor
  const open = () => {
    airplay.showRoutePicker({prioritizesVideoDevices: true})
    onOpen?.()
  }
  return (
    <Pressable accessibilityRole="button" accessibilityLabel={accessibilityLabel} onPress={open} style={[{width: 30, height: 30, padding: 3}, style]}>
      <svg viewBox="0 0 24 24" width="100%" height="100%" fill="none" stroke={color} strokeWidth="1.5" aria-hidden="true">
        <path d="M12 15l6 7H6z" fill={color} stroke="none" />
        <path d={SCREEN} />
      </svg>
    </Pressable>
  )
}
