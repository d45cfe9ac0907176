import {type CSSProperties, type KeyboardEvent, type PointerEvent, useRef} from 'react'
import {Image, StyleSheet} from 'react-native'
import type {SliderProps} from './contract'

const THUMB = 16
const TRACK = 4
const DRAG_THRESHOLD = 3 // points; before that it may still become a scroll
const KEY_STEP = 5

type Drag = {x: number; y: number; left: number; width: number; isSliding: boolean; value: number}

/** The native slider for browsers: touch, mouse and keyboard. A vertical swipe on it still scrolls the page. */
export function Slider({
  value = 0,
  minimumValue = 0,
  maximumValue = 1,
  step = 0,
  onSlidingStart,
  onValueChange,
  onSlidingComplete,
  minimumTrackTintColor,
  maximumTrackTintColor,
  thumbTintColor,
  thumbImage,
  style,
  testID,
  ...named
}: SliderProps) {
  const drag = useRef<Drag | null>(null)
  const isPressingKey = useRef(false)
  const range = maximumValue - minimumValue || 1
  const within = (wanted: number) => Math.min(Math.max(wanted, minimumValue), maximumValue)
  const share = `${((within(value) - minimumValue) / range) * 100}%`

  function slide(current: Drag, clientX: number) {
    if (!current.isSliding) onSlidingStart?.(value)
    current.isSliding = true
    const exact = minimumValue + ((clientX - current.left) / current.width) * range
    const reached = within(step ? Math.round(exact / step) * step : exact)
    if (reached !== current.value) onValueChange?.(reached)
    current.value = reached
  }
  const pointer = {
    onPointerDown({button, clientX, clientY, pointerId, currentTarget}: PointerEvent<HTMLElement>) {
      if (button !== 0) return
      const {left, width} = currentTarget.getBoundingClientRect()
      currentTarget.setPointerCapture(pointerId)
      drag.current = {x: clientX, y: clientY, left: left + THUMB / 2, width: width - THUMB, isSliding: false, value}
    },
    onPointerMove({clientX, clientY}: PointerEvent) {
      const current = drag.current
      if (!current) return
      const sideways = Math.abs(clientX - current.x)
      if (current.isSliding || (sideways >= DRAG_THRESHOLD && sideways > Math.abs(clientY - current.y))) slide(current, clientX)
    },
    onPointerUp({clientX}: PointerEvent) {
      const current = drag.current
      drag.current = null
      if (!current) return
      slide(current, clientX)
      onSlidingComplete?.(current.value)
    },
    onPointerCancel() {
      if (drag.current?.isSliding) onSlidingComplete?.(drag.current.value)
      drag.current = null
    },
  }

  const keys: Record<string, number | undefined> = {
    ArrowRight: value + KEY_STEP,
    ArrowUp: value + KEY_STEP,
    ArrowLeft: value - KEY_STEP,
    ArrowDown: value - KEY_STEP,
    Home: minimumValue,
    End: maximumValue,
  }
  const releaseKey = () => {
    if (isPressingKey.current) onSlidingComplete?.(value)
    isPressingKey.current = false
  }
  const keyboard = {
    onKeyDown(event: KeyboardEvent) {
      const wanted = keys[event.key]
      if (wanted === undefined) return
      event.preventDefault()
      if (!isPressingKey.current) onSlidingStart?.(value)
      isPressingKey.current = true
      onValueChange?.(within(wanted))
    },
    onKeyUp: releaseKey,
    onBlur: releaseKey,
  }

  return (
    <div
      role="slider"
      tabIndex={0}
      aria-valuemin={minimumValue}
      aria-valuemax={maximumValue}
      aria-valuenow={value}
      aria-valuetext={named.accessibilityValue?.text}
      aria-label={named.accessibilityLabel}
      data-testid={testID}
      style={{...(StyleSheet.flatten(style) as CSSProperties), ...styles.slider}}
      {...pointer}
      {...keyboard}
    >
      <div style={{...styles.track, right: 0, backgroundColor: String(maximumTrackTintColor)}} />
      <div style={styles.rail}>
        <div style={{...styles.track, width: share, backgroundColor: String(minimumTrackTintColor)}} />
        <div style={{...styles.thumb, left: share, backgroundColor: thumbImage ? undefined : String(thumbTintColor)}}>
          {thumbImage && <Image source={thumbImage} style={{width: THUMB, height: THUMB}} />}
        </div>
      </div>
      <div style={styles.touchTarget} />
    </div>
  )
}

const styles = {
  slider: {position: 'relative', cursor: 'pointer', touchAction: 'pan-y', userSelect: 'none'},
  track: {position: 'absolute', left: 0, top: `calc(50% - ${TRACK / 2}px)`, height: TRACK, borderRadius: TRACK / 2},
  /** The range of the thumb's left edge. */
  rail: {position: 'absolute', left: 0, right: THUMB, top: 0, bottom: 0},
  thumb: {position: 'absolute', top: `calc(50% - ${THUMB / 2}px)`, width: THUMB, height: THUMB, borderRadius: THUMB / 2},
  /** Enlarges the touch target. */
  touchTarget: {position: 'absolute', left: 0, right: 0, top: -12, bottom: -12, touchAction: 'pan-y'},
} satisfies Record<string, CSSProperties>
