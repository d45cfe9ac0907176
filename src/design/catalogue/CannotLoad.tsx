import {useEffect, useEffectEvent, useRef} from 'react'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {useAppSelector} from '#/data/store/hooks'
import {isOffline} from '#/data/store/selectors'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {ButtonFilled} from '#/design/ButtonFilled'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'

type CannotLoadProps = {onRetry: () => void; style?: StyleProp<ViewStyle>}

/** Stands where something could not be loaded. Asks again by itself once the network is back, and whenever the listener wants. */
export function CannotLoad({onRetry, style}: CannotLoadProps) {
  const hasNoNetwork = useAppSelector(isOffline)
  const hadNone = useRef(hasNoNetwork)
  const askAgain = useEffectEvent(onRetry)
  useEffect(() => {
    if (hadNone.current && !hasNoNetwork) askAgain()
    hadNone.current = hasNoNetwork
  }, [hasNoNetwork])

  return (
    <View style={[styles.block, style]} accessibilityRole={AccessibilityRole.ALERT} testID="cannot-load">
      <Text textStyle="heading20" style={styles.text}>
        Whoops!
      </Text>
      <Text textStyle="body16" style={styles.text}>
        We’re unable to load this right now.
      </Text>
      <ButtonFilled title="Try Again" onPress={onRetry} accessible accessibilityLabel="Try Again" style={styles.button} textStyle={styles.title} />
    </View>
  )
}

const styles = StyleSheet.create({
  block: {alignItems: 'center', gap: 12, paddingVertical: 40, paddingHorizontal: 20},
  text: {textAlign: 'center'},
  button: {marginTop: 12, minWidth: 180, backgroundColor: colors.Transparent, borderWidth: 1, borderColor: colors.White},
  title: {color: colors.White},
})
