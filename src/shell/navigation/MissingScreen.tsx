import {useNavigation} from '@react-navigation/native'
import {type ReactNode, useEffect, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import alertImage from '#/assets/images/Alert-2x.png'
import {NoScreenData} from '#/catalogue/NoScreenData'
import {Loader} from '#/design/primitives/Loader'
import {colors} from '#/design/tokens/colors'
import {backButton, HeaderIcons} from '#/design/widgets/HeaderIcons'

/** Most files are here before anyone misses them. */
const PATIENCE_MS = 300

type MissingScreenProps = {
  /** The last attempt has failed, and the next one is yet to come. */
  hasFailed: boolean
  onRetry: () => unknown
}

/** Takes the place of a screen that is still to arrive, or that cannot be rendered. */
export function MissingScreen({hasFailed, onRetry}: MissingScreenProps) {
  const [isLate, setLate] = useState(false)
  useEffect(() => {
    const timer = setTimeout(setLate, PATIENCE_MS, true)
    return () => clearTimeout(timer)
  }, [])

  if (hasFailed) {
    return (
      <Frame>
        <NoScreenData title="Whoops!" message="We're unable to show this screen right now." imgSource={alertImage} local onRetry={onRetry} />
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

const styles = StyleSheet.create({screen: {flex: 1, backgroundColor: colors.PrimaryBackground}})
