import {airplay} from './airplay'
import type {AirplayButtonProps} from './contract'

export function AirplayButton({tintColor = '#007aff', activeTintColor = tintColor}: AirplayButtonProps) {
  const isConnected = airplay.useConnected()
  return (
    <button
      type="button"
      aria-label="AirPlay"
      onClick={event => {
        event.stopPropagation()
        airplay.showRoutePicker({prioritizesVideoDevices: true})
      }}
      style={{width: 30, height: 30, padding: 3, border: 0, background: 'none', color: isConnected ? activeTintColor : tintColor, cursor: 'pointer'}}
    >
      <svg viewBox="0 0 24 24" width="24" height="24" fill="currentColor" aria-hidden="true">
        <path d="M12 15l6 7H6z" />
        <path
          d="M6 18H4.5a2.5 2.5 0 01-2.5-2.5v-9A2.5 2.5 0 014.5 4h15A2.5 2.5 0 0122 6.5v9a2.5 2.5 0 01-2.5 2.5H18"
          fill="none"
          stroke="currentColor"
          strokeWidth="1.5"
        />
      </svg>
    </button>
  )
}
