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
  /** Left out where there is nothing to choose. */
  picker?: ComponentProps<typeof SeasonPicker> | false
  /** How far the tabs stand below the top of the page once they are pinned. */
  headerInset: number
  /** 0 to 1: how near the tabs are to being pinned. */
  approach: SharedValue<number>
}

/** Tabs and picker. At the top of the scrolled page they stay, clear of the bar above them. */
export function ShowTabs({tabs, picker, headerInset, approach}: ShowTabsProps) {
  const spaced = useAnimatedStyle(() => ({marginTop: (approach.value - 1) * headerInset}))
  const inset = useMemo(() => ({height: headerInset}), [headerInset])
  return (
    <View style={styles.block}>
      <GradientTopDown colorTop={colors.Holly} colorBottom={colors.PrimaryBackground} style={styles.background} />
      <Animated.View style={[inset, spaced]} />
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
