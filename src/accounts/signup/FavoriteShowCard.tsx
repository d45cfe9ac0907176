import {StyleSheet, TouchableOpacity, View} from 'react-native'
import loadingRing from '#/assets/gifs/loading-ring.gif'
import {decode, htmlToLine} from '#/core/text'
import {EVENTS} from '#/data/analytics/events'
import {getShowTypes} from '#/data/analytics/playerAttributes'
import {trackEvent} from '#/data/analytics/track'
import {getSeriesImage} from '#/data/content/artwork'
import {formatDescription} from '#/data/content/displayTexts'
import type {Series} from '#/data/content/records'
import {SCREEN_SIGNUP_BROWSE_BY_POPULARITY} from '#/data/screens'
import {useAppSelector} from '#/data/store/hooks'
import {isPlus} from '#/data/store/selectors'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {AddCircle} from '#/design/icons/app/AddCircle'
import {getTitleLines} from '#/design/measure'
import {Image} from '#/design/primitives/Image'
import {Text} from '#/design/Text'
import {Success} from '#/design/toasts/Success'
import {colors} from '#/design/tokens/colors'
import type {useAllFavorites} from '#/shows/follow/useFavorites'

const LONGEST = 100
const ICON = {width: 28, height: 28}

function shorten(text: string): string {
  const plain = text.replace(/\s+/g, ' ')
  return plain.length < LONGEST ? plain : `${plain.slice(0, LONGEST)}...`
}

type FavoriteShowCardProps = {
  item?: Series
  isFavorite: boolean
  /** The user's followed shows are still loading. */
  isLoading: boolean
  toggleFavorite: ReturnType<typeof useAllFavorites>['toggleFavorite']
}

/** Pressing the card follows or unfollows the show. */
export function FavoriteShowCard({item, isFavorite, isLoading, toggleFavorite}: FavoriteShowCardProps) {
  const isPlusUser = useAppSelector(isPlus)
  if (!item) return null
  const title = item.title ?? ''

  const press = () => {
    trackEvent(EVENTS.SHOW_SELECTED, {series_title: title})
    const trackEventProps = {screen_name: SCREEN_SIGNUP_BROWSE_BY_POPULARITY, show_name: title, show_types: getShowTypes(item.genres)}
    void toggleFavorite({seriesID: item.id, series: item, trackEventProps})
  }

  return (
    <TouchableOpacity
      onPress={press}
      style={[styles.card, isFavorite && styles.followed]}
      accessibilityRole={AccessibilityRole.CHECKBOX}
      aria-checked={isFavorite}
      aria-label={decode(title)}
      testID="show"
    >
      <View>
        <Image source={getSeriesImage({series: item, width: 264})} style={styles.artwork} />
        <View style={styles.badge}>
          {isLoading ? (
            <Image local source={loadingRing} style={ICON} />
          ) : isFavorite ? (
            <Success {...ICON} color={colors.FavoriteSuccess} checkColor="black" />
          ) : (
            <AddCircle {...ICON} />
          )}
        </View>
      </View>
      <View style={styles.texts}>
        <Text textStyle="card16" numberOfLines={getTitleLines()} decodeXmlEntities testID="Show Title">
          {title}
        </Text>
        <Text textStyle="body14" numberOfLines={2}>
          {shorten(htmlToLine(formatDescription(item.description, item.descriptionPlus, isPlusUser)))}
        </Text>
      </View>
    </TouchableOpacity>
  )
}

const styles = StyleSheet.create({
  card: {flexDirection: 'row', alignItems: 'center', gap: 16, marginBottom: 8, padding: 16, borderRadius: 8},
  followed: {backgroundColor: colors.Black40},
  artwork: {width: 88, height: 88, borderRadius: 8},
  badge: {position: 'absolute', top: -16, left: -16, width: 32, height: 32, alignItems: 'center', justifyContent: 'center'},
  texts: {flex: 1, gap: 4},
})
