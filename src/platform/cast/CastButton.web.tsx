import {Pressable} from 'react-native'
import {chooseReceiver, useIsConnected} from './cast'
import type {CastButtonProps} from './contract'

const SCREEN = 'M3 8V6a1 1 0 011-1h16a1 1 0 011 1v12a1 1 0 01-1 1h-6'
const WAVES = 'M3 11.5a7.5 7.5 0 017.5 7.5M3 15a4 4 0 014 4'

export function CastButton({tintColor = '#fff', style, accessibilityLabel}: CastButtonProps) {
  const isConnected = useIsConnected()
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel ?? 'Google Cast'}
      onPress={() => void chooseReceiver()}
      style={[{width: 24, height: 24}, style]}
    >
      <svg viewBox="0 0 24 24" width="100%" height="100%" fill="none" stroke={tintColor} strokeWidth="2" strokeLinecap="round" aria-hidden="true">
        <path d={SCREEN} />
        <path d={WAVES} />
        <circle cx="3.5" cy="18.5" r="0.6" fill={tintColor} />
        {isConnected && <path d="M8 8.5h10v7h-4.5A10 10 0 008 9.6z" fill={tintColor} stroke="none" />}
      </svg>
    </Pressable>
  )
}
