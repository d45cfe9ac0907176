import {useEffect, useState} from 'react'
import {StyleSheet, TouchableOpacity, View} from 'react-native'
import {Play} from '#/catalogue/featured/Play'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Exit} from '#/design/icons/app/Exit'
import {Pause} from '#/design/icons/player/Pause'
import {colors} from '#/design/tokens/colors'
import {PressableFade} from './PressableFade'
import {OffCircle, OnCircle} from './SoundCircles'
import type {TrailerControls} from './useTrailer'

const HIDE_AFTER_MS = 2000
const DISC = {circleFill: '#000000', circleFillOpacity: 0.6}

/** A touch also focuses a button, but only the keyboard matches `:focus-visible`. */
const isFocusVisible = (target: unknown) => typeof document !== 'undefined' && target instanceof Element && target.matches(':focus-visible')

type TrailerOverlayProps = {trailer: TrailerControls; side: number; onCtaPress?: () => void}

/** Covers the artwork. A tap opens the card, or toggles the controls while a trailer is shown. */
export function TrailerOverlay({trailer, side, onCtaPress}: TrailerOverlayProps) {
  const {isShown, isPlaying, isMuted} = trailer
  const [isToggledOn, setIsToggledOn] = useState(false)
  const [hasKeyboardFocus, setHasKeyboardFocus] = useState(false)
  const isVisible = isShown && (isToggledOn || hasKeyboardFocus)
  if (!isShown && (isToggledOn || hasKeyboardFocus)) {
    setIsToggledOn(false)
    setHasKeyboardFocus(false)
  }

  useEffect(() => {
    if (!isVisible || !isPlaying) return
    const timer = setTimeout(() => setIsToggledOn(false), HIDE_AFTER_MS)
    return () => clearTimeout(timer)
  }, [isVisible, isPlaying])

  return (
    <PressableFade
      visible={isVisible}
      // In a browser, the keyboard and screen readers must reach the buttons while they are hidden.
      keepMounted={isShown && typeof document !== 'undefined'}
      style={[styles.layer, {height: side}]}
      onPress={() => (isShown ? setIsToggledOn(!isToggledOn) : onCtaPress?.())}
      testID="trailer-overlay"
    >
      <View
        style={StyleSheet.absoluteFill}
        pointerEvents={isVisible ? 'box-none' : 'none'}
        onFocus={({target}) => setHasKeyboardFocus(isFocusVisible(target))}
        onBlur={() => setHasKeyboardFocus(false)}
      >
        <View style={styles.buttons} pointerEvents="box-none">
          <TouchableOpacity
            onPress={trailer.mute}
            style={styles.button}
            accessibilityRole={AccessibilityRole.BUTTON}
            accessibilityLabel={isMuted ? 'Unmute Trailer' : 'Mute Trailer'}
            testID={isMuted ? 'trailer-unmute' : 'trailer-mute'}
          >
            {isMuted ? <OffCircle {...DISC} testID="trailer-unmute-icon" /> : <OnCircle {...DISC} testID="trailer-mute-icon" />}
          </TouchableOpacity>
          <TouchableOpacity
            onPress={trailer.playPause}
            style={styles.button}
            accessibilityRole={AccessibilityRole.BUTTON}
            accessibilityLabel={isPlaying ? 'Pause Trailer' : 'Play Trailer'}
            testID={isPlaying ? 'trailer-pause' : 'trailer-play'}
          >
            {isPlaying ? <Pause {...DISC} color={colors.White} testID="trailer-pause-icon" /> : <Play testID="trailer-play-icon" />}
          </TouchableOpacity>
        </View>
        <TouchableOpacity
          onPress={trailer.stop}
          pressRetentionOffset={{top: 16, bottom: 16, left: 16, right: 16}}
          style={styles.exit}
          accessibilityRole={AccessibilityRole.BUTTON}
          accessibilityLabel="Close Trailer"
          testID="trailer-exit"
        >
          <Exit width={32} height={32} testID="trailer-exit-icon" />
        </TouchableOpacity>
      </View>
    </PressableFade>
  )
}

const styles = StyleSheet.create({
  layer: {position: 'absolute', top: 0, left: 0, right: 0, backgroundColor: colors.Black40},
  buttons: {flex: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-evenly'},
  button: {width: 64, height: 64},
  exit: {position: 'absolute', top: 16, right: 16, width: 32, height: 32},
})
