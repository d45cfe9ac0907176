import {type ComponentRef, useEffect, useRef} from 'react'
import {ScrollView, type StyleProp, StyleSheet, type TextStyle, TouchableOpacity, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {deviceInfo} from '#/core/deviceInfo'
import {isAutomation} from '#/core/env'
import {EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import type {CuratedMix, Season} from '#/data/content/records'
import {generateSeasonListAccessibilityLabel} from '#/design/accessibility/labels'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Down} from '#/design/icons/app/Down'
import {ToolbarExit} from '#/design/icons/app/Exit'
import {Image} from '#/design/primitives/Image'
import {TouchableIcon} from '#/design/primitives/TouchableIcon'
import {ScreenModal} from '#/design/ScreenModal'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {GradientTopDown} from '#/design/widgets/GradientTopDown'
import {phone} from '#/platform/phone/phone'
import type {SeriesAnalytics} from './episodes/EpisodeCard'
import {getCuratedMixLabel, getSeasonLabel} from './labels'

/** A season, or a curated mix where `isCuratedMix` is set. */
type Item = Season | CuratedMix

const labelOf = (item: Item, isCuratedMix: boolean) => (isCuratedMix ? getCuratedMixLabel(item) : getSeasonLabel(item as Season))

const events = {
  season: {open: EVENTS.SHOW_SEASON_DRAWER_OPEN, select: EVENTS.SHOW_SEASON_DRAWER_SELECT, close: EVENTS.SHOW_SEASON_DRAWER_CLOSE},
  mix: {open: EVENTS.SHOW_CURATEDMIX_DRAWER_OPEN, select: EVENTS.SHOW_CURATEDMIX_DRAWER_SELECT, close: EVENTS.SHOW_CURATEDMIX_DRAWER_CLOSE},
}
const eventsOf = (isCuratedMix: boolean) => (isCuratedMix ? events.mix : events.season)

type SeasonPickerProps = {
  items?: readonly Item[]
  selectedItem?: Item
  onSeasonPickerPressed?: (open: boolean) => void
  showAnalytics: SeriesAnalytics
  isCuratedMix?: boolean
  fallbackImage?: string | null
}

/** Shows the selected season, and opens the list of all seasons. */
export function SeasonPicker({items, selectedItem, onSeasonPickerPressed, showAnalytics, isCuratedMix = false, fallbackImage}: SeasonPickerProps) {
  if (!items || !selectedItem) return null
  const label = labelOf(selectedItem, isCuratedMix)
  const onDropdownOpen = () => {
    onSeasonPickerPressed?.(true)
    trackEvent(eventsOf(isCuratedMix).open, showAnalytics)
  }
  return (
    <TouchableOpacity
      onPress={onDropdownOpen}
      style={styles.picker}
      hitSlop={8}
      accessible={!isAutomation}
      accessibilityRole={AccessibilityRole.BUTTON}
      accessibilityLabel={label}
      accessibilityHint={
        isCuratedMix ? items.map(item => `${getCuratedMixLabel(item)}, `).join('') : generateSeasonListAccessibilityLabel({items: items as Season[]})
      }
      testID="picker-dropdown"
    >
      <Image source={{uri: selectedItem.images?.[0]?.url || fallbackImage}} style={styles.artwork} testID="picker-image" />
      <Text textStyle="body14regular" numberOfLines={1} style={styles.label} testID="picker-text">
        {label}
      </Text>
      <View style={styles.chevron}>
        <Down />
      </View>
    </TouchableOpacity>
  )
}

type SeasonPickerListProps = {
  items?: readonly Item[]
  selectedItem?: Item
  onChange?: (item: Item) => void
  showPicker: boolean
  setShowPicker: (open: boolean) => void
  showAnalytics: SeriesAnalytics
  isCuratedMix?: boolean
}

/** One line of 22 points with a margin of 16 above and below. */
const ENTRY_HEIGHT = 54
const LIST_TOP = 48
const LIST_BOTTOM = 20

/** A full-screen list of all seasons, scrolled to the selected one. */
export function SeasonPickerList({
  items,
  selectedItem,
  onChange = () => {},
  showPicker,
  setShowPicker,
  showAnalytics,
  isCuratedMix = false,
}: SeasonPickerListProps) {
  const list = useRef<ComponentRef<typeof ScrollView>>(null)
  const {bottom} = useSafeAreaInsets()
  const position = items?.findIndex(({id}) => id === selectedItem?.id) ?? -1

  useEffect(() => {
    if (!showPicker || position < 0) return
    const y = Math.max(position * ENTRY_HEIGHT - deviceInfo.height / 2 + LIST_TOP, 0)
    const scroll = () => list.current?.scrollTo({y, animated: false})
    if (phone.os !== 'ios' || y === 0) return scroll()
    // iOS can only scroll after the layout.
    const timer = setTimeout(scroll, 0)
    return () => clearTimeout(timer)
  }, [showPicker, position])

  if (!items || !selectedItem) return null

  const onDropdownClose = () => {
    setShowPicker(false)
    trackEvent(eventsOf(isCuratedMix).close, showAnalytics)
  }
  const onItemPress = (item: Item) => {
    onChange(item)
    setShowPicker(false)
    const chosen = isCuratedMix
      ? {curatedmix_id: item.id, curatedmix_title: item.title}
      : {season_number: (item as Season).seasonNumber, season_title: item.title, season_id: item.id}
    trackEvent(eventsOf(isCuratedMix).select, {...chosen, ...showAnalytics})
  }
  return (
    <ScreenModal transparent visible={showPicker} onRequestClose={onDropdownClose} aria-label={isCuratedMix ? 'Playlists' : 'Seasons'}>
      <ScrollView ref={list} bounces={false} style={styles.list} contentContainerStyle={[styles.entries, {paddingBottom: LIST_BOTTOM + bottom}]}>
        {/* Absolute fill, because on phones a size in percent would not include the margins around the entries. */}
        <View style={StyleSheet.absoluteFill}>
          <GradientTopDown colorTop={colors.PrimaryBackground} colorBottom={colors.SecondaryBackground} />
        </View>
        {items.map(item => (
          <SeasonPickerItem key={item.id} item={item} onPress={onItemPress} selectedItemId={selectedItem.id} isCuratedMix={isCuratedMix} />
        ))}
      </ScrollView>
      <View style={styles.close}>
        <TouchableIcon
          IconComponent={ToolbarExit}
          onPress={onDropdownClose}
          hitSlop={SLOP}
          accessible={!isAutomation}
          accessibilityLabel="Close"
          accessibilityHint="Close the season picker"
          accessibilityRole={AccessibilityRole.BUTTON}
        />
      </View>
    </ScreenModal>
  )
}

type SeasonPickerItemProps = {
  item?: Item
  onPress: (item: Item) => void
  selectedItemId?: string
  /** Replaces the default margin and alignment. */
  itemStyle?: StyleProp<TextStyle>
  isCuratedMix?: boolean
}

export function SeasonPickerItem({item, onPress, selectedItemId, itemStyle = styles.entry, isCuratedMix = false}: SeasonPickerItemProps) {
  if (!item) return null
  const label = labelOf(item, isCuratedMix)
  const isSelected = item.id === selectedItemId
  return (
    <TouchableOpacity
      onPress={() => onPress(item)}
      accessibilityRole={AccessibilityRole.BUTTON}
      accessibilityHint={`Select ${label}`}
      accessibilityState={{selected: isSelected}}
      aria-current={isSelected || undefined}
    >
      <Text textStyle={isSelected ? 'heading20' : 'bodyMuted14'} style={itemStyle} testID="season">
        {label}
      </Text>
    </TouchableOpacity>
  )
}

const SLOP = {top: 10, bottom: 10, left: 10, right: 10}

const styles = StyleSheet.create({
  picker: {flexDirection: 'row', alignItems: 'center', width: '100%', paddingVertical: 2, paddingHorizontal: 8},
  artwork: {width: 24, height: 24, borderRadius: 3},
  label: {flexShrink: 1, maxWidth: '92%', marginLeft: 6, marginRight: 10},
  chevron: {width: 12, height: 12, marginRight: 6},
  list: {flex: 1, opacity: 0.97},
  entries: {flexGrow: 1, alignItems: 'center', justifyContent: 'center', paddingTop: LIST_TOP},
  entry: {margin: 16, textAlign: 'center'},
  close: {position: 'absolute', top: 68, left: 20, width: 24, height: 24},
})
