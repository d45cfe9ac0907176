import {StyleSheet, View} from 'react-native'
import {SortButton} from '#/catalogue/pickers/SortButton'
import {type Tab, TabNav} from '#/catalogue/TabNav'
import {TAB_EPISODES} from '#/data/screens'
import {colors} from '#/design/tokens/colors'

type TabNavWithSortProps = {
  tabs?: Tab[]
  tabIndex: number
  setTabIndex: (index: number) => void
  /** Called before `setTabIndex`, but not for the selected tab. */
  callback?: (index: number) => void
  isFetching?: boolean
  showNewExtrasDot?: boolean
  sortButtonEnabled?: boolean
  sortButtonOnPress?: () => void
}

/** The tabs of a show page with the sort button. */
export const TabNavWithSort = ({tabIndex, callback, isFetching = false, sortButtonEnabled = true, sortButtonOnPress, ...tabs}: TabNavWithSortProps) => (
  <View style={styles.strip}>
    {!isFetching && (
      <SortButton onPress={sortButtonOnPress} enabled={sortButtonEnabled && tabIndex === TAB_EPISODES} style={styles.sortButton} testID="sort-button" />
    )}
    <TabNav
      {...tabs}
      tabIndex={tabIndex}
      onPressCallback={callback}
      isFetching={isFetching}
      showIndicator={false}
      textStyle="body14regular"
      tabStyle={styles.tab}
      activeTabStyle={styles.selectedTab}
      scrollStyle={styles.tabs}
      spinnerStyle={styles.spinner}
    />
  </View>
)

const styles = StyleSheet.create({
  strip: {flexDirection: 'row', alignItems: 'center', height: 50, paddingLeft: 15},
  sortButton: {width: 20, height: 25, marginRight: 16},
  tabs: {alignSelf: 'stretch'},
  tab: {height: 30, justifyContent: 'center', paddingHorizontal: 12, marginRight: 16, borderWidth: 1, borderColor: colors.White15, borderRadius: 4},
  selectedTab: {backgroundColor: colors.SecondaryBackground},
  spinner: {marginTop: 124},
})
