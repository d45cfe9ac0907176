import {createMaterialTopTabNavigator, type MaterialTopTabBarProps} from '@react-navigation/material-top-tabs'
import {StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {BottomTabBlurUnderlay} from '#/catalogue/BottomTabBlurUnderlay'
import {ScreenFrame} from '#/catalogue/ScreenFrame'
import {TabNav} from '#/catalogue/TabNav'
import {type ScreenParams, TAB_LIBRARY_DOWNLOADS, TAB_LIBRARY_MY_SHOWS} from '#/data/screens'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {phone} from '#/platform/phone/phone'
import {Downloads} from './Downloads'
import {MyShows} from './MyShows'

const Tabs = createMaterialTopTabNavigator<Pick<ScreenParams, typeof TAB_LIBRARY_MY_SHOWS | typeof TAB_LIBRARY_DOWNLOADS>>()

/** My Library, with the tabs for followed shows and downloads. */
export function MyLibraryScreen() {
  const {top} = useSafeAreaInsets()
  return (
    <View style={[styles.screen, phone.os === 'ios' && {paddingTop: top}]}>
      <Text textStyle="heading28" style={styles.heading} accessibilityRole={AccessibilityRole.HEADER}>
        My Library
      </Text>
      <Tabs.Navigator tabBar={TabBar} screenLayout={({children}) => <ScreenFrame>{children}</ScreenFrame>}>
        <Tabs.Screen name={TAB_LIBRARY_MY_SHOWS} component={MyShows} options={{title: 'My Shows', animationEnabled: true}} />
        <Tabs.Screen
          name={TAB_LIBRARY_DOWNLOADS}
          component={Downloads}
          options={({route}) => ({title: 'Downloads', animationEnabled: route.params?.animationEnabled !== false})}
        />
      </Tabs.Navigator>
      <BottomTabBlurUnderlay />
    </View>
  )
}

const TabBar = ({state, descriptors, navigation}: MaterialTopTabBarProps) => (
  <TabNav
    tabs={state.routes.map(({key, name}, index) => ({label: descriptors[key]?.options.title ?? name, display: true, index}))}
    tabIndex={state.index}
    onPressCallback={index => navigation.navigate(state.routes[index]?.name ?? '')}
    scrollStyle={styles.bar}
    tabStyle={styles.tab}
    textStyle="bodyMuted16"
    activeTextStyle="card16"
  />
)

const styles = StyleSheet.create({
  screen: {flex: 1, backgroundColor: colors.PrimaryBackground},
  heading: {marginHorizontal: 20, marginVertical: 16},
  bar: {flexGrow: 0, flexShrink: 0, borderBottomWidth: 1, borderBottomColor: colors.SecondaryBackground},
  // A minimum width, as large text needs more.
  tab: {minWidth: 118, height: 49, paddingHorizontal: 8, alignItems: 'center', justifyContent: 'center'},
})
