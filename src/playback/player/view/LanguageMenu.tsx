import {type ReactNode, useEffect} from 'react'
import {Pressable, ScrollView, StyleSheet, TouchableOpacity, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useAppSelector} from '#/data/store/hooks'
import {useFocusWhenShown} from '#/design/accessibility/useFocusWhenShown'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Checkmark} from '#/design/icons/app/Checkmark'
import {ToolbarExit} from '#/design/icons/app/Exit'
import {TouchableIcon} from '#/design/primitives/TouchableIcon'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {phone} from '#/platform/phone/phone'
import {chooseLanguage} from './languages'

/** True when the video has several audio tracks, or subtitles. */
export const useHasLanguages = () =>
  useAppSelector(({audioPlayer: {languages}}) => languages !== null && (languages.subtitles.length > 0 || languages.sounds.length > 1))

/** Covers only the video: it keeps playing, and the phone can be rotated. */
export function LanguageMenu({onClose}: {onClose: () => void}) {
  const languages = useAppSelector(state => state.audioPlayer.languages)
  const menu = useFocusWhenShown()
  const {left, right} = useSafeAreaInsets()
  useEffect(
    () =>
      phone.onBack(() => {
        onClose()
        return true
      }),
    [onClose],
  )
  if (!languages) return null
  const {sounds, sound, subtitles, subtitle} = languages
  const choose = (choice: Parameters<typeof chooseLanguage>[1]) => {
    chooseLanguage(languages, choice)
    onClose()
  }
  return (
    <View
      ref={menu}
      role="dialog"
      aria-label="Audio and subtitles"
      tabIndex={-1}
      accessibilityViewIsModal
      style={[styles.menu, {paddingLeft: left, paddingRight: right}]}
    >
      <ScrollView contentContainerStyle={styles.content} nestedScrollEnabled showsVerticalScrollIndicator={false}>
        <Pressable style={styles.groups} onPress={onClose} accessible={false} tabIndex={-1}>
          {sounds.length > 1 && (
            <Group title="Audio">
              {sounds.map((name, index) => (
                <Choice key={name} name={name} isChosen={index === sound} onPress={() => choose({sound: index})} />
              ))}
            </Group>
          )}
          {subtitles.length > 0 && (
            <Group title="Subtitles" testID="player-subtitles">
              <Choice name="Off" isChosen={subtitle === null} onPress={() => choose({subtitle: null})} />
              {subtitles.map((name, index) => (
                <Choice key={name} name={name} isChosen={index === subtitle} onPress={() => choose({subtitle: index})} />
              ))}
            </Group>
          )}
        </Pressable>
      </ScrollView>
      <TouchableIcon IconComponent={ToolbarExit} containerStyle={[styles.close, {right}]} onPress={onClose} accessible accessibilityLabel="Close languages" />
    </View>
  )
}

const Group = ({title, testID, children}: {title: string; testID?: string; children: ReactNode}) => (
  <View style={styles.group} accessibilityRole={AccessibilityRole.RADIOGROUP} accessibilityLabel={title} testID={testID}>
    <Text textStyle="heading16" style={styles.title}>
      {title}
    </Text>
    {children}
  </View>
)

const Choice = ({name, isChosen, onPress}: {name: string; isChosen: boolean; onPress: () => void}) => (
  <TouchableOpacity style={styles.choice} onPress={onPress} accessibilityRole={AccessibilityRole.RADIO} aria-checked={isChosen}>
    <View style={styles.mark}>{isChosen && <Checkmark width={16} height={16} />}</View>
    <Text textStyle="body16regular" style={styles.name} numberOfLines={1}>
      {name}
    </Text>
  </TouchableOpacity>
)

const styles = StyleSheet.create({
  menu: {...StyleSheet.absoluteFill, backgroundColor: colors.Black75, outlineStyle: 'solid', outlineWidth: 0},
  content: {flexGrow: 1},
  groups: {flexGrow: 1, flexDirection: 'row', justifyContent: 'center', alignItems: 'center', columnGap: 24, paddingVertical: 8, cursor: 'auto'},
  group: {alignSelf: 'flex-start', marginVertical: 'auto', maxWidth: '45%'},
  title: {marginLeft: 28, marginBottom: 4},
  choice: {minHeight: 44, flexDirection: 'row', alignItems: 'center'},
  mark: {width: 28},
  name: {flexShrink: 1},
  close: {position: 'absolute', top: 0, width: 44, height: 44, justifyContent: 'center'},
})
