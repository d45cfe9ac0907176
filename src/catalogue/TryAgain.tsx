import {StyleSheet} from 'react-native'
import {ButtonFilled} from '#/design/ButtonFilled'
import {colors} from '#/design/tokens/colors'
import {useWaiting} from '#/design/useWaiting'

type TryAgainProps = {
  /** The button shows a spinner until the returned promise settles. */
  onPress: () => unknown
}

export function TryAgain({onPress}: TryAgainProps) {
  const {isWaiting, waitFor} = useWaiting()
  return (
    <ButtonFilled
      title="Try Again"
      onPress={() => void waitFor(onPress())}
      isProcessing={isWaiting}
      accessible
      accessibilityLabel="Try Again"
      style={styles.button}
      textStyle={styles.title}
    />
  )
}

const styles = StyleSheet.create({
  button: {marginTop: 24, minWidth: 180, backgroundColor: colors.Transparent, borderWidth: 1, borderColor: colors.White},
  title: {color: colors.White},
})
