import type {ReactNode} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'
import {Down} from '#/design/icons/app/Down'
import {colors} from '#/design/tokens/colors'
import {useBottomInset} from '#/design/useBottomInset'
import {backButton, HeaderIcons} from '#/design/widgets/HeaderIcons'
import {BusyLayer} from './BusyLayer'

type SettingsPageProps = {
  /** The first page closes downwards, the others lead back to it. */
  close?: () => void
  back?: () => void
  backLabel?: string
  isBusy?: boolean
  children: ReactNode
}

/** The frame of every page of the settings. */
export function SettingsPage({close, back, backLabel = 'Back', isBusy, children}: SettingsPageProps) {
  const paddingBottom = useBottomInset() + 40
  const wayOut = close ? {IconComponent: Down, onPress: close, accessibilityLabel: 'Close'} : backButton(back, undefined, backLabel)
  return (
    <View style={styles.page} accessibilityViewIsModal>
      <HeaderIcons leftIcons={[wayOut]} containerStyle={styles.toolbar} />
      <ScrollView contentContainerStyle={[styles.content, {paddingBottom}]}>{children}</ScrollView>
      {isBusy && <BusyLayer />}
    </View>
  )
}

const styles = StyleSheet.create({
  page: {flex: 1, backgroundColor: colors.PrimaryBackground},
  // What scrolls away ends before it touches the icon.
  toolbar: {marginBottom: 12},
  content: {width: '100%', maxWidth: 640, alignSelf: 'center', paddingHorizontal: 20},
})
