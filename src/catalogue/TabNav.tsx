import {ScrollView, type StyleProp, StyleSheet, TouchableOpacity, View, type ViewStyle} from 'react-native'
import {TAB_EXTRAS} from '#/data/screens'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Spinner} from '#/design/primitives/Spinner'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import type {TextStyleName} from '#/design/tokens/textStyles'

/** A tab that is not displayed keeps its index. */
export type Tab = {label: string; display: boolean; index: number}

export type TabNavProps = {
  tabs?: Tab[]
  tabIndex?: number
  setTabIndex?: (index: number) => void
  /** Called before `setTabIndex`, for another tab only. */
  onPressCallback?: (index: number) => void
  /** Draws a spinner in place of the tabs. */
  isFetching?: boolean
  showIndicator?: boolean
  showNewExtrasDot?: boolean
  scrollStyle?: StyleProp<ViewStyle>
  tabStyle?: StyleProp<ViewStyle>
  activeTabStyle?: StyleProp<ViewStyle>
  textStyle?: TextStyleName
  /** Of the selected tab, where it differs. */
  activeTextStyle?: TextStyleName
  spinnerStyle?: StyleProp<ViewStyle>
}

/** A row of tabs; what they show is the caller's. */
export function TabNav({
  tabs = [],
  tabIndex = 0,
  setTabIndex = () => {},
  onPressCallback = () => {},
  isFetching = false,
  showIndicator = true,
  showNewExtrasDot = false,
  scrollStyle,
  tabStyle = styles.tab,
  activeTabStyle = styles.tab,
  textStyle,
  activeTextStyle = textStyle,
  spinnerStyle,
}: TabNavProps) {
  if (isFetching) return <Spinner spinnerStyle={spinnerStyle} />

  const press = (index: number) => {
    if (index !== tabIndex) onPressCallback(index)
    setTabIndex(index)
  }
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      style={scrollStyle}
      contentContainerStyle={styles.row}
      accessibilityRole={AccessibilityRole.TABLIST}
      testID="tab-navigation"
    >
      {tabs
        .filter(({display}) => display)
        .map(({label, index}) => {
          const isSelected = index === tabIndex
          return (
            <TouchableOpacity
              key={label}
              onPress={() => press(index)}
              style={[tabStyle, isSelected && activeTabStyle]}
              hitSlop={SLOP}
              accessibilityRole={AccessibilityRole.TAB}
              aria-selected={isSelected}
              testID={`tab-${index}${isSelected ? '-selected' : ''}`}
            >
              <View style={styles.label}>
                {showNewExtrasDot && index === TAB_EXTRAS && <View style={styles.dot} />}
                <Text textStyle={isSelected ? activeTextStyle : textStyle} testID={label}>
                  {label}
                </Text>
              </View>
              {showIndicator && <View style={[styles.indicator, isSelected && styles.shownIndicator]} />}
            </TouchableOpacity>
          )
        })}
    </ScrollView>
  )
}

/** Low tabs take what their strip leaves free above and below them. */
const SLOP = {top: 10, bottom: 10}

const styles = StyleSheet.create({
  row: {alignItems: 'center'},
  tab: {height: 49, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 20},
  label: {flexDirection: 'row', alignItems: 'center'},
  dot: {width: 8, height: 8, borderRadius: 4, marginRight: 6, backgroundColor: colors.Highlight},
  // Its place is kept, or the label would move.
  indicator: {width: 24, borderBottomWidth: 2, borderBottomColor: colors.Transparent},
  shownIndicator: {borderBottomColor: colors.TabSelected},
})
