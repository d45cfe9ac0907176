import {type ComponentProps, useMemo} from 'react'
import {StyleSheet, View} from 'react-native'
import Animated, {type SharedValue, useAnimatedStyle} from 'react-native-reanimated'
import {TAB_EXTRAS} from '#/data/screens'
import {colors} from '#/design/tokens/colors'
import {GradientTopDown} from '#/design/widgets/GradientTopDown'
import {SeasonPicker} from './SeasonPicker'
import {TabNavWithSort} from './TabNavWithSort'

type ShowTabsProps = {
  tabs: ComponentProps<typeof TabNavWithSort>
  /** False if there is nothing to choose. */
  picker?: ComponentProps<typeof SeasonPicker> | false
  /** Distance between the top of the page and the pinned tabs. */
  headerInset: number
  /** From 0 to 1 while the page scrolls to the point where the tabs are pinned. */
  approach: SharedValue<number>
}

/** Tabs and season picker. Sticky: they stay below the header bar while the page scrolls. */
export function ShowTabs({tabs, picker, headerInset, approach}: ShowTabsProps) {
  const marginStyle = useAnimatedStyle(() => ({marginTop: (approach.value - 1) * headerInset}))
  const inset = useMemo(() => ({height: headerInset}), [headerInset])
  return (
    <View style={styles.block}>
      <GradientTopDown colorTop={colors.Holly} colorBottom={colors.PrimaryBackground} style={styles.background} />
      <Animated.View style={[inset, marginStyle]} />
      <TabNavWithSort {...tabs} />
      {picker && (
        <View style={styles.picker}>
          <SeasonPicker {...picker} />
        </View>
      )}
      {tabs.tabIndex !== TAB_EXTRAS && <View style={styles.divider} />}
    </View>
  )
}

const styles = StyleSheet.create({
  block: {backgroundColor: colors.PrimaryBackground},
  background: {position: 'absolute', top: 0, left: 0},
  picker: {paddingHorizontal: 7},
  divider: {height: 1, marginTop: 4, backgroundColor: colors.Divider},
})
