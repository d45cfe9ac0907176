import {useNavigation} from '@react-navigation/native'
import {useState} from 'react'
import {ScrollView, StyleSheet, TouchableOpacity, useWindowDimensions, View} from 'react-native'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text} from '#/design/Text'
import {ToastNotifications} from '#/design/toasts/ToastNotifications'
import {colors} from '#/design/tokens/colors'
import type {BrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {ModalLayer} from '#/shell/modals/ModalLayer'
import type {Section} from './Specimen'
import {sections as accounts} from './sections/accounts'
import {sections as catalogue} from './sections/catalogue'
import {sections as content} from './sections/content'
import {sections as dialogs} from './sections/dialogs'
import {sections as downloads} from './sections/downloads'
import {sections as episode} from './sections/episode'
import {sections as forms} from './sections/forms'
import {sections as icons} from './sections/icons'
import {sections as logos} from './sections/logos'
import {sections as player} from './sections/player'
import {sections as tokens} from './sections/tokens'

const chapters: Record<string, Section[]> = {tokens, icons, logos, content, forms, dialogs, episode, downloads, player, catalogue, accounts}

const COLUMN_WIDTH = 390

type GalleryProps = {chapter: string | null}

const renderSection = ({title, render}: Section) => (
  <View key={title} style={styles.section}>
    <Text textStyle="heading22" style={styles.title} accessibilityRole={AccessibilityRole.HEADER} maxFontSizeMultiplier={1}>
      {title}
    </Text>
    {render()}
  </View>
)

/** The whole design system on one page. Wide screens show the sections in columns, each as wide as a phone. */
export function Gallery({chapter}: GalleryProps) {
  const [chosen, choose] = useState(chapter)
  const {width} = useWindowDimensions()
  const columns = Array.from({length: Math.max(1, Math.floor(width / COLUMN_WIDTH))}, (_, column) => column)
  const modals = useAppSelector(state => state.modal.modals)
  const navigation = useNavigation<BrimolaNavigation>()
  const dispatch = useAppDispatch()
  const shown = chosen && chapters[chosen] ? chapters[chosen] : Object.values(chapters).flat()

  return (
    <View style={styles.page}>
      <View accessibilityRole={AccessibilityRole.TABLIST} style={styles.chapters}>
        {[null, ...Object.keys(chapters)].map(name => (
          <TouchableOpacity key={name} onPress={() => choose(name)} accessibilityRole={AccessibilityRole.TAB} aria-selected={name === chosen}>
            <Text textStyle="tab16" style={name === chosen && styles.chosen} maxFontSizeMultiplier={1}>
              {name ?? 'all'}
            </Text>
          </TouchableOpacity>
        ))}
      </View>
      <ScrollView role="main" tabIndex={0} contentContainerStyle={styles.sections} testID="gallery-sections">
        {columns.map(column => (
          <View key={column} style={{width: Math.min(COLUMN_WIDTH, width)}}>
            {shown.filter((_, index) => index % columns.length === column).map(renderSection)}
          </View>
        ))}
      </ScrollView>
      <ToastNotifications />
      <ModalLayer modals={modals} host={{navigation, dispatch}} />
    </View>
  )
}

const styles = StyleSheet.create({
  page: {flex: 1, backgroundColor: colors.PrimaryBackground},
  chapters: {flexDirection: 'row', flexWrap: 'wrap', gap: 14, padding: 12, backgroundColor: colors.Daintree},
  chosen: {color: colors.TabSelected},
  sections: {flexDirection: 'row', alignItems: 'flex-start'},
  section: {padding: 16},
  title: {marginBottom: 14},
})
