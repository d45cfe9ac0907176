import type {ReactNode} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'
import {Down} from '#/design/icons/app/Down'
import {colors} from '#/design/tokens/colors'
import {useBottomInset} from '#/design/useBottomInset'
import {backButton, HeaderIcons} from '#/design/widgets/HeaderIcons'
import {BusyLayer} from './BusyLayer'

type SettingsPageProps = {
  /** Set on the first page, which is closed; the others have `back`. */
  close?: () => void
  back?: () => void
  backLabel?: string
  isBusy?: boolean
  children: ReactNode
}

/** Layout of every settings page. */
export function SettingsPage({close, back, backLabel = 'Back', isBusy, children}: SettingsPageProps) {
  const paddingBottom = useBottomInset() + 40
  const leftIcon = close ? {IconComponent: Down, onPress: close, accessibilityLabel: 'Close'} : backButton(back, undefined, backLabel)
  return (
    <View style={styles.page} accessibilityViewIsModal>
      <HeaderIcons leftIcons={[leftIcon]} containerStyle={styles.toolbar} />
      <ScrollView contentContainerStyle={[styles.content, {paddingBottom}]}>{children}</ScrollView>
      {isBusy && <BusyLayer />}
    </View>
  )
}

const styles = StyleSheet.create({
  page: {flex: 1, backgroundColor: colors.PrimaryBackground},
  // Scrolled content is clipped before it touches the icon.
  toolbar: {marginBottom: 12},
  content: {width: '100%', maxWidth: 640, alignSelf: 'center', paddingHorizontal: 20},
})
