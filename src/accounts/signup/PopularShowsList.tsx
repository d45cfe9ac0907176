import {StyleSheet} from 'react-native'
import {CannotLoad} from '#/catalogue/CannotLoad'
import {fetchPopularSeries} from '#/data/api/rest'
import {useAsyncData} from '#/data/hooks/useAsyncData'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Loader} from '#/design/primitives/Loader'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {useAllFavorites} from '#/shows/follow/useFavorites'
import {FavoriteShowCard} from './FavoriteShowCard'

export function PopularShowsList() {
  const {data: shows, retry} = useAsyncData(fetchPopularSeries)
  const {checkIsFavorite, isLoading, toggleFavorite} = useAllFavorites()
  if (shows === null) return <CannotLoad onRetry={retry} />
  if (!shows) return <Loader containerStyle={styles.loader} />
  return (
    <>
      <Text textStyle="heading20" style={styles.heading} accessibilityRole={AccessibilityRole.HEADER}>
        Popular Shows
      </Text>
      {shows.map(show => (
        <FavoriteShowCard key={show.id} item={show} isFavorite={checkIsFavorite(show.id)} isLoading={isLoading} toggleFavorite={toggleFavorite} />
      ))}
    </>
  )
}

const styles = StyleSheet.create({
  loader: {flexGrow: 0, flexShrink: 0, flexBasis: 200, backgroundColor: colors.Transparent},
  heading: {marginBottom: 16},
})
