import {StyleSheet, View} from 'react-native'
import {openUrl} from '#/core/openUrl'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Image, type ImageSource} from '#/design/primitives/Image'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {TryAgain} from './TryAgain'

type NoScreenDataProps = {
  title: string
  message?: string
  imgSource?: ImageSource
  /** Whether `imgSource` is a bundled image. */
  local?: boolean
  /** Adds a support contact. */
  email?: string
  /** Adds a "Try Again" button, which shows a spinner until the returned promise settles. */
  onRetry?: () => unknown
}

const DEFAULT_MESSAGE = "Sorry, we're unable to load this screen right now. Swipe down to reload the screen.\n"

/** Error state for a whole screen. */
export const NoScreenData = ({title, message, imgSource, local, email, onRetry}: NoScreenDataProps) => (
  <View style={styles.block} testID="NoScreenData">
    <Image source={imgSource} local={local} style={styles.picture} />
    <Text textStyle="heading20" style={styles.title} accessibilityRole={AccessibilityRole.HEADER}>
      {title}
    </Text>
    <Text textStyle="body16" style={styles.centered}>
      {message || DEFAULT_MESSAGE}
    </Text>
    {email && (
      <Text textStyle="body16" style={styles.centered} accessibilityRole={AccessibilityRole.LINK} onPress={() => openUrl(`mailto:${email}`)}>
        If you are still experiencing issues, please contact
        <Text textStyle="body16" style={styles.address}>{` ${email} `}</Text>
        for assistance.
      </Text>
    )}
    {onRetry && <TryAgain onPress={onRetry} />}
  </View>
)

const styles = StyleSheet.create({
  block: {width: '100%', alignItems: 'center', marginTop: 100, paddingHorizontal: 16},
  picture: {width: 120, height: 120},
  title: {textAlign: 'center', marginVertical: 16},
  centered: {textAlign: 'center'},
  address: {color: colors.LightBlue},
})
