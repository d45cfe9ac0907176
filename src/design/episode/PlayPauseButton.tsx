import {type ImageStyle, type StyleProp, TouchableOpacity, type TouchableOpacityProps, View, type ViewStyle} from 'react-native'
import loadingRing from '#/assets/gifs/loading-ring.gif'
import {useFocusAgain} from '#/design/accessibility/useFocusAgain'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Pause} from '#/design/icons/player/Pause'
import {PauseNoFill} from '#/design/icons/player/PauseNoFill'
import {Play} from '#/design/icons/player/Play'
import {PlayNoFill} from '#/design/icons/player/PlayNoFill'
import {PlayPlus} from '#/design/icons/player/PlayPlus'
import {Image} from '#/design/primitives/Image'
import {WaitingRing} from '#/design/primitives/WaitingRing'

type Look = {
  isPlaying?: boolean
  /** Outlines in place of the filled disc. */
  noFill?: boolean
  /** The look of an episode that the listener's tier does not include. */
  useUnentitledPlayButton?: boolean
  color?: string
  circleFill?: string
}

type PlayPauseButtonProps = Look & {
  /** Draws the loading animation in place of the button. */
  loading?: boolean
  /** The press is at work. */
  isWaiting?: boolean
  onPress?: () => void
  disabled?: boolean
  hitSlop?: TouchableOpacityProps['hitSlop']
  containerStyle?: StyleProp<ViewStyle>
  testIdPrefix?: string
  accessibilityLabel?: string
}

function Glyph({isPlaying, noFill, useUnentitledPlayButton, color, circleFill}: Look) {
  if (isPlaying) return noFill ? <PauseNoFill /> : <Pause color={color} circleFill={circleFill} />
  if (useUnentitledPlayButton) return <PlayPlus color={circleFill} />
  return noFill ? <PlayNoFill /> : <Play color={color} fillColor={circleFill} />
}

const NAME = 'Play/Pause'
/** What a name for both leaves open. */
const stateOf = (isPlaying = false) => ({accessibilityValue: {text: isPlaying ? 'Playing' : 'Paused'}, 'aria-pressed': isPlaying})

export function PlayPauseButton({
  loading = false,
  isWaiting = false,
  onPress = () => {},
  disabled,
  hitSlop,
  containerStyle,
  testIdPrefix = '',
  accessibilityLabel = NAME,
  ...look
}: PlayPauseButtonProps) {
  const focus = useFocusAgain(!loading)
  if (loading) return <Image local source={loadingRing} style={containerStyle as StyleProp<ImageStyle>} />
  return (
    <TouchableOpacity
      {...focus}
      {...(accessibilityLabel === NAME && stateOf(look.isPlaying))}
      accessible
      accessibilityLabel={accessibilityLabel}
      accessibilityRole={AccessibilityRole.BUTTON}
      onPress={onPress}
      disabled={disabled}
      hitSlop={hitSlop}
      // The id names what a press leads to.
      testID={`${testIdPrefix}play-pause-button-${look.isPlaying ? 'paused' : 'playing'}`}
    >
      <View style={containerStyle}>
        <Glyph {...look} />
        {isWaiting && <WaitingRing />}
      </View>
    </TouchableOpacity>
  )
}
