import {Component, type ErrorInfo, type ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {error as logError} from '#/core/logger/logger'
import {ButtonFilled} from '#/design/ButtonFilled'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {GradientTopDown} from '#/design/widgets/GradientTopDown'
import {phone} from '#/platform/phone/phone'

type State = {hasError: boolean; error: Error | null}

// Keeps the button on the screen when the message is long.
const MAX_LINES = 6

/** Shown instead of the whole app when rendering fails. It is outside the store's provider, so it must not use the store. */
export class ErrorBoundary extends Component<{children: ReactNode}, State> {
  override state: State = {hasError: false, error: null}

  static getDerivedStateFromError(): Partial<State> {
    return {hasError: true}
  }

  override componentDidCatch(failure: Error, errorInfo: ErrorInfo) {
    this.setState({error: failure})
    logError(String(failure), errorInfo)
    phone.hideBootSplash() // it may still cover the screen
  }

  override render() {
    const {hasError, error} = this.state
    if (!hasError) return this.props.children
    return (
      <View style={styles.screen}>
        <GradientTopDown style={StyleSheet.absoluteFill} colorTop={colors.SecondaryBackground} colorBottom={colors.PrimaryBackground} />
        <View style={styles.texts}>
          <Text textStyle="heading56" accessible={false}>
            Oops!
          </Text>
          <Text textStyle="heading20">Something went wrong.</Text>
          <Text textStyle="body18" numberOfLines={MAX_LINES} style={styles.error}>
            {error ? String(error) : ''}
          </Text>
          <ButtonFilled title="restart the app" accessible accessibilityLabel="restart the app" onPress={phone.restart} />
        </View>
      </View>
    )
  }
}

const styles = StyleSheet.create({
  screen: {flex: 1, alignItems: 'center', justifyContent: 'center'},
  texts: {width: '100%', alignItems: 'center', gap: 16, paddingHorizontal: 24},
  error: {alignSelf: 'stretch', textAlign: 'center'},
})
