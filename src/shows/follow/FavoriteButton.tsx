import {type StyleProp, StyleSheet, TouchableOpacity, View, type ViewStyle} from 'react-native'
import loadingRing from '#/assets/gifs/loading-ring.gif'
import {isAutomation} from '#/core/env'
import type {Series} from '#/data/content/records'
import {useAppSelector} from '#/data/store/hooks'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {ButtonFilled} from '#/design/ButtonFilled'
import {AddCircle} from '#/design/icons/app/AddCircle'
import {LineDrawing} from '#/design/icons/Drawing'
import {Image} from '#/design/primitives/Image'
import {Success} from '#/design/toasts/Success'
import {colors} from '#/design/tokens/colors'
import {Path} from '#/platform/svg/svg'
import {useFavorite} from './useFavorites'

const ADD = 'Add to favorites'
const REMOVE = 'Remove from favorites'

type FavoriteButtonProps = {
  seriesID: string
  series?: Series
  /** For analytics, as `showTypes`. */
  seriesTitle?: string | null
  showTypes?: string | null
}

/** Follows or unfollows the show. */
export function FavoriteButton({seriesID, series, seriesTitle, showTypes}: FavoriteButtonProps) {
  const screenName = useAppSelector(state => state.screen.currentScreen)
  const {isFavorite, isLoading, toggleFavorite} = useFavorite({seriesID})
  if (isLoading) return <Image local source={loadingRing} resizeMode="contain" style={styles.loading} />

  const onFavoritePressed = () => void toggleFavorite({series, trackEventProps: {screen_name: screenName, show_name: seriesTitle, show_types: showTypes}})
  const shared = {
    onPress: onFavoritePressed,
    hitSlop: 8,
    buttonTextStyle: 'buttonLarge',
    textStyle: styles.text,
    accessible: !isAutomation,
    accessibilityRole: AccessibilityRole.TOGGLEBUTTON,
    accessibilityState: {checked: isFavorite},
  } as const
  return isFavorite ? (
    <ButtonFilled
      {...shared}
      title="my shows"
      style={[styles.button, styles.followed]}
      renderLeftIcon={() => <Success color={colors.Transparent} width={28} height={28} />}
      accessibilityLabel={REMOVE}
      testID="item-added"
    />
  ) : (
    <ButtonFilled
      {...shared}
      title="add to my shows"
      style={styles.button}
      renderLeftIcon={Add}
      iconStyle={styles.add}
      accessibilityLabel={ADD}
      testID="add-to-my-shows"
    />
  )
}

const Add = () => (
  <LineDrawing stroke="#FFFFFF">
    <Path d="M12 4v16M4 12h16" />
  </LineDrawing>
)

type SubscribeIconProps = {
  isFavorite: boolean
  toggleFavorite: () => void
  isLoading?: boolean
  /** Its `width` and `height` also apply to the loading animation. */
  iconStyle?: StyleProp<ViewStyle>
}

/** The same as an icon, for a toolbar. */
export function SubscribeIcon({isFavorite, toggleFavorite, isLoading = false, iconStyle}: SubscribeIconProps) {
  const {width, height} = StyleSheet.flatten(iconStyle) ?? {}
  return (
    <View style={iconStyle}>
      <TouchableOpacity
        onPress={toggleFavorite}
        hitSlop={10}
        accessible={!isAutomation}
        accessibilityRole={AccessibilityRole.TOGGLEBUTTON}
        accessibilityState={{checked: isFavorite}}
        accessibilityLabel={isFavorite ? REMOVE : ADD}
      >
        {isLoading ? (
          <Image local source={loadingRing} resizeMode="contain" style={{width, height} as {width: number; height: number}} />
        ) : isFavorite ? (
          <Success color={colors.FavoriteSuccess} checkColor={colors.Black} />
        ) : (
          <AddCircle />
        )}
      </TouchableOpacity>
    </View>
  )
}

const styles = StyleSheet.create({
  loading: {alignSelf: 'center', minWidth: 212, height: 33},
  button: {
    alignSelf: 'center',
    height: 33,
    minWidth: 212,
    paddingHorizontal: 10,
    backgroundColor: colors.Transparent,
    borderWidth: 1,
    borderColor: colors.ButtonBorder,
  },
  followed: {borderColor: colors.TabSelected},
  text: {color: colors.White},
  add: {width: 20, height: 20, marginRight: 8},
})
