import {type ImageStyle, type StyleProp, TouchableOpacity, type TouchableOpacityProps, View, type ViewStyle} from 'react-native'
import loadingRing from '#/assets/gifs/loading-ring.gif'
import {useRestoreFocus} from '#/design/accessibility/useRestoreFocus'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Pause} from '#/design/icons/player/Pause'
import {PauseNoFill} from '#/design/icons/player/PauseNoFill'
import {Play} from '#/design/icons/player/Play'
import {PlayNoFill} from '#/design/icons/player/PlayNoFill'
import {PlayPlus} from '#/design/icons/player/PlayPlus'
import {Image} from '#/design/primitives/Image'
import {WaitingRing} from '#/design/primitives/WaitingRing'

type GlyphProps = {
  isPlaying?: boolean
  /** Outline icons instead of a filled circle. */
  noFill?: boolean
  /** For an episode that needs a Plus subscription. */
  useUnentitledPlayButton?: boolean
  color?: string
  circleFill?: string
}

type PlayPauseButtonProps = GlyphProps & {
  /** Replaces the button with a spinner. */
  loading?: boolean
  /** Shows a spinner over the button. */
  isWaiting?: boolean
  onPress?: () => void
  /** Only shows the state: the button is part of a card that is itself a button. */
  disabled?: boolean
  hitSlop?: TouchableOpacityProps['hitSlop']
  containerStyle?: StyleProp<ViewStyle>
  testIdPrefix?: string
  accessibilityLabel?: string
}

function Glyph({isPlaying, noFill, useUnentitledPlayButton, color, circleFill}: GlyphProps) {
  if (isPlaying) return noFill ? <PauseNoFill /> : <Pause color={color} circleFill={circleFill} />
  if (useUnentitledPlayButton) return <PlayPlus color={circleFill} />
  return noFill ? <PlayNoFill /> : <Play color={color} fillColor={circleFill} />
}

const DEFAULT_LABEL = 'Play/Pause'
/** The default label does not say which state the button is in. */
const getState = (isPlaying = false) => ({accessibilityValue: {text: isPlaying ? 'Playing' : 'Paused'}, 'aria-pressed': isPlaying})

export function PlayPauseButton({
  loading = false,
  isWaiting = false,
  onPress = () => {},
  disabled,
  hitSlop,
  containerStyle,
  testIdPrefix = '',
  accessibilityLabel = DEFAULT_LABEL,
  ...glyph
}: PlayPauseButtonProps) {
  const focus = useRestoreFocus(!loading)
  if (loading) return <Image local source={loadingRing} style={containerStyle as StyleProp<ImageStyle>} />
  // Names the state after the press.
  const testID = `${testIdPrefix}play-pause-button-${glyph.isPlaying ? 'paused' : 'playing'}`
  const icon = (
    <View style={containerStyle}>
      <Glyph {...glyph} />
      {isWaiting && <WaitingRing />}
    </View>
  )
  if (disabled) return <View testID={testID}>{icon}</View>
  return (
    <TouchableOpacity
      {...focus}
      {...(accessibilityLabel === DEFAULT_LABEL && getState(glyph.isPlaying))}
      accessible
      accessibilityLabel={accessibilityLabel}
      accessibilityRole={AccessibilityRole.BUTTON}
      onPress={onPress}
      hitSlop={hitSlop}
      testID={testID}
    >
      {icon}
    </TouchableOpacity>
  )
}
