import {useNavigation} from '@react-navigation/native'
import {type ReactNode, useEffect, useState} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'
import alertImage from '#/assets/images/Alert-2x.png'
import {NoScreenData} from '#/catalogue/NoScreenData'
import {OffsetFooter} from '#/catalogue/OffsetFooter'
import {Loader} from '#/design/primitives/Loader'
import {colors} from '#/design/tokens/colors'
import {backButton, HeaderIcons} from '#/design/widgets/HeaderIcons'

/** Delays the spinner, as most files load faster than this. */
const SPINNER_DELAY_MS = 300

type MissingScreenProps = {
  /** True between a failed attempt and the next retry. */
  hasFailed: boolean
  onRetry: () => unknown
}

/** Fallback for a screen that is still loading, or that failed to load or render. */
export function MissingScreen({hasFailed, onRetry}: MissingScreenProps) {
  const [isLate, setLate] = useState(false)
  useEffect(() => {
    const timer = setTimeout(setLate, SPINNER_DELAY_MS, true)
    return () => clearTimeout(timer)
  }, [])

  if (hasFailed) {
    return (
      <Frame>
        <ScrollView contentContainerStyle={styles.content}>
          <NoScreenData title="Whoops!" message="We're unable to show this screen right now." imgSource={alertImage} local onRetry={onRetry} />
          <OffsetFooter />
        </ScrollView>
      </Frame>
    )
  }
  return (
    isLate && (
      <Frame>
        <Loader />
      </Frame>
    )
  )
}

function Frame({children}: {children: ReactNode}) {
  const navigation = useNavigation()
  return (
    <View style={styles.screen}>
      <HeaderIcons leftIcons={navigation.canGoBack() ? [backButton(() => navigation.goBack())] : []} />
      {children}
    </View>
  )
}

const styles = StyleSheet.create({
  screen: {flex: 1, backgroundColor: colors.PrimaryBackground},
  content: {paddingBottom: 24},
})
