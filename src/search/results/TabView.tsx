import {type ReactNode, useState} from 'react'
import {StyleSheet} from 'react-native'
import {TabNav, type TabNavProps} from '#/design/catalogue/TabNav'
import {colors} from '#/design/tokens/colors'

type TabViewProps = Omit<TabNavProps, 'tabIndex' | 'setTabIndex' | 'onPressCallback' | 'scrollStyle'> & {
  renderTabContent?: (index: number) => ReactNode
  defaultTabIndex?: number
  /** When one of them changes, the first tab is back. */
  resetPropsToWatch?: readonly unknown[]
  /** Called when another tab is pressed. */
  callback?: (index: number) => void
}

const NONE: readonly unknown[] = []

/** Tabs with the content of the selected one under them. */
export function TabView({renderTabContent, defaultTabIndex = 0, resetPropsToWatch = NONE, callback, textStyle = 'body14regular', ...strip}: TabViewProps) {
  const [tabIndex, setTabIndex] = useState(defaultTabIndex)
  const [watched, setWatched] = useState(resetPropsToWatch)
  if (watched.some((value, index) => value !== resetPropsToWatch[index])) {
    setWatched(resetPropsToWatch)
    setTabIndex(defaultTabIndex)
  }
  return (
    <>
      <TabNav {...strip} textStyle={textStyle} tabIndex={tabIndex} setTabIndex={setTabIndex} onPressCallback={callback} scrollStyle={styles.strip} />
      {renderTabContent?.(tabIndex)}
    </>
  )
}

const styles = StyleSheet.create({
  strip: {flexGrow: 0, flexShrink: 0, height: 51, maxHeight: 51, borderBottomWidth: 1, borderBottomColor: colors.Divider},
})
