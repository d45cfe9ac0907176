import {Component, type ErrorInfo, type ReactNode, useEffect} from 'react'
import {StyleSheet, View} from 'react-native'
import alertImage from '#/assets/images/Alert-2x.png'
import {error as logError} from '#/core/logger/logger'
import {NoScreenData} from '#/design/catalogue/NoScreenData'
import {colors} from '#/design/tokens/colors'
import {HeaderIcons, wayBack} from '#/design/widgets/HeaderIcons'

const NEXT_TRY_MS = 30_000

type Screen = {children: ReactNode; navigation: {canGoBack(): boolean; goBack(): void}}

/** A screen that cannot be drawn takes only itself away: the player, the tabs and the other screens live on. */
export class ScreenBoundary extends Component<Screen, {hasFailed: boolean}> {
  override state = {hasFailed: false}

  static getDerivedStateFromError = () => ({hasFailed: true})

  override componentDidCatch(failure: Error, about: ErrorInfo) {
    logError(String(failure), about)
  }

  tryAgain = () => this.setState({hasFailed: false})

  override render() {
    const {children, navigation} = this.props
    return this.state.hasFailed ? <Failed navigation={navigation} onRetry={this.tryAgain} /> : children
  }
}

/** What was wrong may be gone by the next try: an answer of the server, or a file that did not arrive. */
function Failed({navigation, onRetry}: Omit<Screen, 'children'> & {onRetry: () => void}) {
  useEffect(() => {
    const timer = setTimeout(onRetry, NEXT_TRY_MS)
    return () => clearTimeout(timer)
  }, [onRetry])

  return (
    <View style={styles.screen}>
      <HeaderIcons leftIcons={navigation.canGoBack() ? [wayBack(() => navigation.goBack())] : []} />
      <NoScreenData title="Whoops!" message="We're unable to show this screen right now." imgSource={alertImage} local onRetry={onRetry} />
    </View>
  )
}

const styles = StyleSheet.create({screen: {flex: 1, backgroundColor: colors.PrimaryBackground}})
