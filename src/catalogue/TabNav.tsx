import {ScrollView, type StyleProp, StyleSheet, TouchableOpacity, View, type ViewStyle} from 'react-native'
import {TAB_EXTRAS} from '#/data/screens'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Spinner} from '#/design/primitives/Spinner'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import type {TextStyleName} from '#/design/tokens/textStyles'

/** Hidden tabs keep their index. */
export type Tab = {label: string; display: boolean; index: number}

export type TabNavProps = {
  tabs?: Tab[]
  tabIndex?: number
  setTabIndex?: (index: number) => void
  /** Called before `setTabIndex`, and only if the tab changes. */
  onPressCallback?: (index: number) => void
  /** Replaces the tabs with a spinner. */
  isFetching?: boolean
  showIndicator?: boolean
  showNewExtrasDot?: boolean
  scrollStyle?: StyleProp<ViewStyle>
  tabStyle?: StyleProp<ViewStyle>
  activeTabStyle?: StyleProp<ViewStyle>
  textStyle?: TextStyleName
  /** For the selected tab. Defaults to `textStyle`. */
  activeTextStyle?: TextStyleName
  spinnerStyle?: StyleProp<ViewStyle>
}

/** A controlled row of tabs. The caller renders their content. */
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

/** Extends the touch target of low tabs to the height of the row. */
const SLOP = {top: 10, bottom: 10}

const styles = StyleSheet.create({
  row: {alignItems: 'center'},
  tab: {height: 49, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 20},
  label: {flexDirection: 'row', alignItems: 'center'},
  dot: {width: 8, height: 8, borderRadius: 4, marginRight: 6, backgroundColor: colors.Highlight},
  // Always rendered, so that the label doesn't move when the tab is selected.
  indicator: {width: 24, borderBottomWidth: 2, borderBottomColor: colors.Transparent},
  shownIndicator: {borderBottomColor: colors.TabSelected},
})
