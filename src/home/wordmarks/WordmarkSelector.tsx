import {type ComponentRef, useEffect, useEffectEvent, useMemo, useRef, useState} from 'react'
import {ScrollView, StyleSheet, TouchableOpacity, View} from 'react-native'
import {deviceInfo} from '#/core/deviceInfo'
import {isKidsMode} from '#/data/content/appMode'
import {useAppSelector} from '#/data/store/hooks'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {colors} from '#/design/tokens/colors'
import {MoreOptionsIndicator} from './MoreOptionsIndicator'
import {WordmarkLogo} from './WordmarkLogo'
import {
  centerFocusedTab,
  createWordmarkListFromConfigList,
  doesWordmarkWidthExceedLimit,
  filterOnVisibilityWordmarkList,
  getWordmarkLayout,
  WORDMARK_GAP,
  type Wordmark,
} from './wordmarks'

const LEFT_INSET_SHARE = 0.032
/** The arrow disappears this far from the end. */
const END = 3

type WordmarkSelectorProps = {
  onChange?: (wordmark: Wordmark) => void
  hasBrimolaPlus: boolean
  selectedItem: Wordmark | null
  /** Width of the buttons on its right. */
  rightInset: number
}

/** A horizontal list of logos to select the home page. */
export function WordmarkSelector({onChange = () => {}, hasBrimolaPlus, selectedItem, rightInset}: WordmarkSelectorProps) {
  const list = useAppSelector(state => state.config.wordmark_list)
  const siteMode = useAppSelector(state => state.config.site_mode)
  const regionEnabledModes = useAppSelector(state => state.wordmark.regionEnabledModes)
  const isForKids = useAppSelector(state => isKidsMode(state.appMode))
  const wordmarks = useMemo(
    () => filterOnVisibilityWordmarkList({wordmarkList: createWordmarkListFromConfigList(list), hasBrimolaPlus, isForKids, regionEnabledModes, siteMode}),
    [list, hasBrimolaPlus, isForKids, regionEnabledModes, siteMode],
  )
  const [offset, setOffset] = useState(0)
  const strip = useRef<ComponentRef<typeof ScrollView>>(null)
  const leftInset = deviceInfo.width * LEFT_INSET_SHARE
  const limit = deviceInfo.width - leftInset - rightInset
  // Computed from the offset rather than the visible width, which depends on the arrow: it would flicker.
  const hasMore = doesWordmarkWidthExceedLimit({limit: limit + offset + END, hasBrimolaPlus, wordmarks})
  const selectedIndex = wordmarks.findIndex(({value}) => value === selectedItem?.value)

  const center = (index: number) => {
    const x = centerFocusedTab({index, wordMarkData: getWordmarkLayout(wordmarks, hasBrimolaPlus), widthLimit: limit})
    if (x >= 0) strip.current?.scrollTo({x})
  }
  const centerSelected = useEffectEvent(() => center(selectedIndex))
  // biome-ignore lint/correctness/useExhaustiveDependencies(limit): centre the logo again when the available width changes
  useEffect(() => {
    if (selectedIndex >= 0) centerSelected()
  }, [selectedIndex, limit])

  if (!selectedItem) return null
  return (
    <View style={[styles.row, {paddingLeft: leftInset, paddingRight: rightInset}]} testID="wordmark-picker">
      <ScrollView
        ref={strip}
        horizontal
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={50}
        onScroll={({nativeEvent}) => setOffset(nativeEvent.contentOffset.x)}
        onContentSizeChange={() => center(selectedIndex)}
        style={styles.strip}
        contentContainerStyle={styles.logos}
      >
        {wordmarks.map((wordmark, index) => {
          const isSelected = index === selectedIndex
          return (
            <TouchableOpacity
              key={wordmark.value}
              onPress={() => {
                onChange(wordmark)
                center(index)
              }}
              hitSlop={{top: 10, bottom: 10}}
              style={[styles.tab, isSelected && styles.selected]}
              accessibilityRole={AccessibilityRole.BUTTON}
              accessibilityLabel={`${wordmark.name || index} Home`}
              accessibilityState={{selected: isSelected}}
              aria-current={isSelected || undefined}
              testID={`wordmark-logo-${wordmark.value || index}-button`}
            >
              <WordmarkLogo wordmark={wordmark} hasBrimolaPlus={hasBrimolaPlus} isSelected={isSelected} />
            </TouchableOpacity>
          )
        })}
      </ScrollView>
      {hasMore && <MoreOptionsIndicator testID="tab-more-options" />}
      <View style={styles.divider} />
    </View>
  )
}

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', paddingBottom: 5},
  strip: {height: 48, flexGrow: 1, flexShrink: 1},
  logos: {alignItems: 'center', gap: WORDMARK_GAP, paddingVertical: 2, paddingRight: 4},
  tab: {height: 30, justifyContent: 'center', borderBottomWidth: 2, borderBottomColor: colors.Transparent},
  selected: {borderBottomColor: colors.Downy},
  divider: {width: 1, height: 24, backgroundColor: colors.Divider},
})
