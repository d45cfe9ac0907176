import {useEffect, useState} from 'react'
import {StyleSheet, TouchableOpacity, View} from 'react-native'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Drawing} from '#/design/icons/Drawing'
import {PauseNoFill} from '#/design/icons/player/PauseNoFill'
import {PlayNoFill} from '#/design/icons/player/PlayNoFill'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {steadyNow} from '#/platform/clock/clock'
import {Circle} from '#/platform/svg/svg'

const TICK_MS = 250
const RADIUS = 10.5
const CIRCUMFERENCE = 2 * Math.PI * RADIUS

type HeroPlayPauseCountdownProps = {
  videoPlaying: boolean
  onPlayPause: () => void
  /** When autoplay starts, as a `steadyNow` timestamp. */
  autoplayAt: number | null
  autoplayTimeout: number
}

/** Plays and pauses the trailer. Shows a countdown ring before autoplay. */
export function HeroPlayPauseCountdown({videoPlaying, onPlayPause, autoplayAt, autoplayTimeout}: HeroPlayPauseCountdownProps) {
  const isCounting = autoplayAt !== null && !videoPlaying
  const label = videoPlaying ? 'Pause Trailer' : 'Watch Trailer'
  const Glyph = videoPlaying ? PauseNoFill : PlayNoFill
  return (
    <TouchableOpacity
      onPress={onPlayPause}
      hitSlop={8}
      style={[styles.button, {width: isCounting ? 50 : 120}]}
      accessibilityRole={AccessibilityRole.BUTTON}
      accessibilityLabel={label}
      testID={isCounting ? 'trailer-countdown-loader' : 'trailer-play-pause-button'}
    >
      {isCounting ? (
        <Ring until={autoplayAt} duration={autoplayTimeout} />
      ) : (
        <>
          <View style={styles.icon}>
            <Glyph />
          </View>
          <Text textStyle="heading9" numberOfLines={1} testID="trailer-watch-trailer">
            {label}
          </Text>
        </>
      )}
    </TouchableOpacity>
  )
}

function Ring({until, duration}: {until: number; duration: number}) {
  const [now, setNow] = useState(steadyNow)
  useEffect(() => {
    const timer = setInterval(() => setNow(steadyNow()), TICK_MS)
    return () => clearInterval(timer)
  }, [])
  const remaining = Math.min(1, Math.max(0, (until - now) / duration))
  return (
    <Drawing width={24} height={24} fill="none" testID="trailer-circular-countdown">
      <Circle cx={12} cy={12} r={RADIUS} stroke={colors.White} strokeWidth={1} />
      <Circle
        cx={12}
        cy={12}
        r={RADIUS}
        stroke={colors.Highlight}
        strokeWidth={3}
        strokeDasharray={[CIRCUMFERENCE]}
        strokeDashoffset={CIRCUMFERENCE * (1 - remaining)}
        transform="rotate(-90 12 12)"
      />
    </Drawing>
  )
}

const styles = StyleSheet.create({
  // Slightly outside the card, which clips the left corners.
  button: {
    position: 'absolute',
    top: 26,
    left: -3,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
    padding: 5,
    borderRadius: 2,
    backgroundColor: colors.Black75,
  },
  icon: {width: 24, height: 24},
})
