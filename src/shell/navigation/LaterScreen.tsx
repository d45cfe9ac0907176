import {useNavigation, useRoute} from '@react-navigation/native'
import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Left} from '#/design/icons/app/Left'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {HeaderIcons} from '#/design/widgets/HeaderIcons'
import {useCurrentScreen} from '#/navigation/useCurrentScreen'

type Later = {
  /** The start of a sentence. */
  what: string
  /** What the screen is recorded as. */
  screen: string
  children?: ReactNode
}

/** Stands in a route whose screen is still to come. */
export function LaterScreen({what, screen, children}: Later) {
  useCurrentScreen(screen)
  const navigation = useNavigation()
  const {key} = useRoute()
  const isFirst = navigation.getState()?.routes[0]?.key === key
  const back = {IconComponent: Left, accessibilityLabel: 'Back', accessibilityRole: AccessibilityRole.BUTTON, onPress: () => navigation.goBack()}
  return (
    <View style={styles.screen}>
      <HeaderIcons leftIcons={isFirst ? [] : [back]} />
      <View style={styles.content}>
        <Text textStyle="body16" style={styles.line}>
          {what} will open here in a later version.
        </Text>
        {children}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  screen: {flex: 1, backgroundColor: colors.PrimaryBackground},
  content: {flex: 1, alignItems: 'center', justifyContent: 'center', gap: 24, padding: 24},
  line: {color: colors.CloudyBlue, textAlign: 'center'},
})
