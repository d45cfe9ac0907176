import type {BottomTabBarProps} from '@react-navigation/bottom-tabs'
import {Pressable, StyleSheet, View} from 'react-native'
import {TAB_HOME, TAB_LIBRARY, TAB_SEARCH} from '#/data/screens'
import {Home} from '#/design/icons/app/Home'
import {HomeMuted} from '#/design/icons/app/HomeMuted'
import {Library} from '#/design/icons/app/Library'
import {LibraryMuted} from '#/design/icons/app/LibraryMuted'
import {Search} from '#/design/icons/app/Search'
import {SearchMuted} from '#/design/icons/app/SearchMuted'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {BOTTOMNAV_HEIGHT} from '#/navigation/layoutHeights'
import {phone} from '#/platform/phone/phone'

const TABS = {
  [TAB_HOME]: {title: 'Home', id: 'home', Focused: Home, Muted: HomeMuted},
  [TAB_SEARCH]: {title: 'Search', id: 'search', Focused: Search, Muted: SearchMuted},
  [TAB_LIBRARY]: {title: 'My Library', id: 'library', Focused: Library, Muted: LibraryMuted},
}

type TabName = keyof typeof TABS

export function BottomTabBar({state, navigation}: Pick<BottomTabBarProps, 'state' | 'navigation'>) {
  return (
    <View style={styles.bar} accessibilityRole="tablist">
      {state.routes.map((route, index) => {
        const {title, id, Focused, Muted} = TABS[route.name as TabName]
        const isFocused = index === state.index
        const onPress = () => {
          const event = navigation.emit({type: 'tabPress', target: route.key, canPreventDefault: true})
          if (!isFocused && !event.defaultPrevented) navigation.navigate(route.name)
        }
        return (
          <Pressable
            key={route.key}
            testID={`tab-${id}`}
            accessibilityRole="tab"
            aria-selected={isFocused}
            android_ripple={{borderless: true, radius: 40}}
            onPress={onPress}
            style={styles.tab}
          >
            <View style={styles.icon}>{isFocused ? <Focused /> : <Muted />}</View>
            <Text textStyle="condensed10regular" style={{color: isFocused ? colors.White : colors.CloudyBlue}}>
              {title}
            </Text>
          </Pressable>
        )
      })}
    </View>
  )
}

const isAndroid = phone.os === 'android'
const styles = StyleSheet.create({
  bar: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    height: BOTTOMNAV_HEIGHT,
    flexDirection: 'row',
    backgroundColor: isAndroid ? 'transparent' : colors.SecondaryBackground80,
    borderTopWidth: 0.5,
    borderTopColor: colors.Divider,
    elevation: 0,
  },
  tab: {flex: 1, alignItems: 'center', paddingVertical: isAndroid ? 18 : 10},
  icon: {width: 28, height: 28, alignItems: 'center', justifyContent: 'center', marginBottom: isAndroid ? 6 : 2},
})
