import {type ReactNode, useState} from 'react'
import {StyleSheet} from 'react-native'
import {type Tab, TabNav} from '#/catalogue/TabNav'
import {colors} from '#/design/tokens/colors'

type TabViewProps = {
  tabs: Tab[]
  renderTabContent: (index: number) => ReactNode
  defaultTabIndex: number
  /** When one of these values changes, the default tab is selected again. */
  resetPropsToWatch?: readonly unknown[]
  /** Called when another tab is pressed. */
  callback: (index: number) => void
}

/** Tabs with the content of the selected tab below them. */
export function TabView({tabs, renderTabContent, defaultTabIndex, resetPropsToWatch = [], callback}: TabViewProps) {
  const [tabIndex, setTabIndex] = useState(defaultTabIndex)
  const [watched, setWatched] = useState(resetPropsToWatch)
  if (resetPropsToWatch.some((value, index) => !Object.is(value, watched[index]))) {
    setWatched(resetPropsToWatch)
    setTabIndex(defaultTabIndex)
  }
  return (
    <>
      <TabNav tabs={tabs} textStyle="body14regular" tabIndex={tabIndex} setTabIndex={setTabIndex} onPressCallback={callback} scrollStyle={styles.strip} />
      {renderTabContent(tabIndex)}
    </>
  )
}

const styles = StyleSheet.create({
  strip: {flexGrow: 0, flexShrink: 0, height: 51, maxHeight: 51, borderBottomWidth: 1, borderBottomColor: colors.Divider},
})
