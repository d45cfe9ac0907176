import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {useFocusWhenShown} from '#/design/accessibility/useFocusWhenShown'
import {Close} from '#/design/icons/app/Close'
import {colors} from '#/design/tokens/colors'
import {useBottomInset} from '#/design/useBottomInset'
import {HeaderIcons} from '#/design/widgets/HeaderIcons'
import {StatusBarOpacityScrollView} from '#/design/widgets/StatusBarOpacityScrollView'

type InfoSheetProps = {name: string; closeLabel: string; onClose: () => void; children: ReactNode}

/** A full-screen info page, for use with `setModal`. */
export function InfoSheet({name, closeLabel, onClose, children}: InfoSheetProps) {
  const sheet = useFocusWhenShown()
  const paddingBottom = useBottomInset() + 40
  const close = {IconComponent: Close, accessibilityLabel: closeLabel, onPress: onClose}
  return (
    <View ref={sheet} role="dialog" aria-modal aria-label={name} tabIndex={-1} accessibilityViewIsModal style={styles.sheet}>
      <StatusBarOpacityScrollView contentContainerStyle={{paddingBottom}}>
        <HeaderIcons leftIcons={[close]} />
        <View style={styles.content}>{children}</View>
      </StatusBarOpacityScrollView>
    </View>
  )
}

const styles = StyleSheet.create({
  sheet: {flex: 1, backgroundColor: colors.PrimaryBackground, outlineStyle: 'solid', outlineWidth: 0},
  content: {width: '100%', maxWidth: 640, alignSelf: 'center', paddingTop: 12, paddingHorizontal: 20},
})
