import {Pressable, StyleSheet, View} from 'react-native'
import {useAnnouncement} from '#/design/accessibility/useAnnouncement'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Exit} from '#/design/icons/app/Exit'
import {ProviderLogo} from '#/design/logos/ProviderLogo'
import {TouchableIcon} from '#/design/primitives/TouchableIcon'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'

type LinkSuccessOverlayProps = {provider: string; onClose?: () => void}

/** Announces the linked account until the user closes it. */
export function LinkSuccessOverlay({provider, onClose = () => {}}: LinkSuccessOverlayProps) {
  const text = `${provider} Account Linked!`
  useAnnouncement(text)
  return (
    <View style={StyleSheet.absoluteFill}>
      <Pressable style={styles.backdrop} onPress={onClose} accessible={false} tabIndex={-1} />
      <View style={styles.bubble} accessibilityRole={AccessibilityRole.ALERT}>
        <ProviderLogo provider={provider} />
        <Text textStyle="header700_20" style={styles.text}>
          {text}
        </Text>
        <TouchableIcon
          IconComponent={Exit}
          iconColor={colors.ModalDarkText}
          onPress={onClose}
          containerStyle={styles.close}
          accessible
          accessibilityLabel="Close"
          accessibilityRole={AccessibilityRole.BUTTON}
          testID="Close"
        />
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  backdrop: {...StyleSheet.absoluteFill, backgroundColor: '#00000050'},
  bubble: {
    position: 'absolute',
    top: 88,
    width: '85%',
    maxWidth: 480,
    minHeight: 52,
    alignSelf: 'center',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingLeft: 16,
    borderRadius: 4,
    backgroundColor: colors.ModalBackground,
  },
  text: {flex: 1, marginVertical: 8, color: colors.Black},
  close: {alignSelf: 'flex-start', width: 52, height: 52, padding: 18},
})
