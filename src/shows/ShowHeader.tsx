import {useContext} from 'react'
import {StyleSheet, TouchableOpacity, useWindowDimensions, View} from 'react-native'
import Animated, {Easing, useAnimatedStyle, withTiming} from 'react-native-reanimated'
import {QUERY_ID_TYPE} from '#/data/analytics/origin'
import type {Series} from '#/data/content/records'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {DEFAULT_ANIMATION_MS} from '#/design/animations'
import {Info} from '#/design/icons/app/Info'
import {Share} from '#/design/icons/player/Share'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {GradientTopDown} from '#/design/widgets/GradientTopDown'
import {backButton, HeaderIcons} from '#/design/widgets/HeaderIcons'
import {getHeaderIconsMarginTop} from '#/design/widgets/headerMargin'
import {DeeplinkContext} from '#/navigation/links/contexts'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {SubscribeIcon} from './follow/FavoriteButton'
import {useAllFavorites} from './follow/useFavorites'

type ShowHeaderProps = {
  series?: Series | null
  /** True once the page's title has scrolled out of view: the bar then shows it, with the follow button. */
  isPinned: boolean
  onBack: () => void
  onInfo: () => void
  scrollToTop: () => void
}

/** The header bar of the show page. */
export function ShowHeader({series, isPinned, onBack, onInfo, scrollToTop}: ShowHeaderProps) {
  const {width} = useWindowDimensions()
  const {isFocused} = useBrimolaNavigation()
  const {shareDeeplink} = useContext(DeeplinkContext)
  const {checkIsFavorite, toggleFavorite, isLoading} = useAllFavorites()
  const fadeStyle = useAnimatedStyle(() => ({opacity: withTiming(isPinned ? 1 : 0, {duration: DEFAULT_ANIMATION_MS, easing: Easing.linear})}), [isPinned])

  const follow = series && {
    renderedIcon: (
      <SubscribeIcon
        isFavorite={checkIsFavorite(series.id)}
        isLoading={isLoading}
        toggleFavorite={() => void toggleFavorite({seriesID: series.id, series, includeQueryID: QUERY_ID_TYPE.SERIES})}
        iconStyle={styles.follow}
      />
    ),
  }
  const info = {
    IconComponent: InfoIcon,
    onPress: onInfo,
    accessibilityLabel: 'About the Series',
    testID: 'show-info-button',
  }
  const shareShow = {
    IconComponent: Share,
    onPress: () => void shareDeeplink({series}, isFocused),
    accessibilityLabel: 'Share',
    testID: 'show-share-button',
  }
  const rightIcons = isPinned ? [follow] : series ? [shareShow, info] : []
  return (
    <View style={styles.bar}>
      <Animated.View style={[styles.band, {height: getHeaderIconsMarginTop()}, fadeStyle]}>
        <GradientTopDown colorTop={colors.Black} colorBottom={colors.Holly} />
      </Animated.View>
      <HeaderIcons
        leftIcons={[backButton(onBack, 'show-go-back')]}
        rightIcons={rightIcons.flatMap(icon => icon || [])}
        centerComponent={
          <Animated.View style={[styles.title, {width: width - ICONS_WIDTH}, fadeStyle, !isPinned && styles.unreachable]} aria-hidden={!isPinned}>
            <TouchableOpacity onPress={scrollToTop} disabled={!isPinned} accessibilityRole={AccessibilityRole.BUTTON} accessibilityLabel="Scroll to top">
              <Text textStyle="card16" numberOfLines={1} style={styles.centered} decodeXmlEntities>
                {series?.title}
              </Text>
            </TouchableOpacity>
          </Animated.View>
        }
      />
    </View>
  )
}

const InfoIcon = () => <Info />

/** Total width of the icons on both sides. */
const ICONS_WIDTH = 120

const styles = StyleSheet.create({
  // Above the page, but before it in the focus order of screen readers and keyboards.
  bar: {pointerEvents: 'box-none', position: 'absolute', top: 0, left: 0, right: 0, zIndex: 1},
  band: {pointerEvents: 'none', position: 'absolute', top: 0, left: 0, right: 0},
  // Fixed to the height of the icons, whatever the text size.
  title: {height: 24, justifyContent: 'center'},
  centered: {textAlign: 'center'},
  unreachable: {pointerEvents: 'none'},
  follow: {width: 24, height: 24, marginHorizontal: 8},
})
