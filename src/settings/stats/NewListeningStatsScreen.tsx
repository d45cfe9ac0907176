/*
 * Loads the year in review and lays it out as one long scrolling story, from a welcome through
 * figures, shows and genre to a closing and a share block. The outer component handles only
 * loading, failure and success; the inner one is mounted once there are statistics. The artwork is
 * looked up once per render and passed to the sections and to the shared sticker, so they show the
 * same shows.
 */
import {ScrollView, StyleSheet, View} from 'react-native'
import {fetchCustomerEOYStats} from '#/data/api/rest'
import {useAsyncData} from '#/data/hooks/useAsyncData'
import {SCREEN_SETTINGS_LISTENING_STATS} from '#/data/screens'
import {Loader} from '#/design/primitives/Loader'
import {colors} from '#/design/tokens/colors'
import {useBottomInset} from '#/design/useBottomInset'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {useCurrentScreen} from '#/navigation/useCurrentScreen'
import {BusyLayer} from '../BusyLayer'
import {Animal, Closing, Genre} from './review/Character'
import {Episodes, ListenerType, Time} from './review/Figures'
import {Header, Highlights, Welcome} from './review/Opening'
import {findShowArtwork} from './review/showArtwork'
import {OfAllTime, TopShows} from './review/TopShows'
import {ShareBlock} from './ShareBlock'
import {StatsMissing} from './StatsMissing'
import {newGenerateCloudinaryApiUrl} from './stickers'
import {useShareSticker} from './useShareSticker'
import {useNewStatsConfig} from './useStatsConfig'
import {DEFAULT_GENRE_NAME, readYearInReview, type YearInReviewStats} from './yearInReview'

/**
 * Lives outside the component, so its identity never changes between renders and it needs no
 * useCallback.
 */
const fetchYearInReview = async () => readYearInReview(await fetchCustomerEOYStats<YearInReviewStats>())

export function NewListeningStatsScreen() {
  const {goBack} = useBrimolaNavigation()
  const {data: statistics, retry} = useAsyncData(fetchYearInReview)
  useCurrentScreen(SCREEN_SETTINGS_LISTENING_STATS)

  // Null means there is nothing to show and offers a retry, while undefined falls through to the
  // spinner. The header is drawn in the loading state too, so the user can go back before the
  // answer arrives.
  if (statistics === null) return <StatsMissing onBack={goBack} onRetry={retry} />
  if (statistics) return <YearInReview statistics={statistics} onBack={goBack} />
  return (
    <View style={styles.page}>
      <Header onBack={goBack} />
      <Loader containerStyle={styles.loader} />
    </View>
  )
}

/**
 * A component of its own, so that its hooks can assume statistics exist and aren't called after a
 * conditional return in the parent.
 */
function YearInReview({statistics, onBack}: {statistics: YearInReviewStats; onBack: () => void}) {
  const {share, fallback_image, promotional_text} = useNewStatsConfig()
  const {isBusy, shareSticker} = useShareSticker()
  const paddingBottom = useBottomInset()
  const {totalMinutesListened, totalEpisodesCompleted, mostListenedShowKeyartUrl} = statistics
  const artwork = findShowArtwork(statistics)
  // A function, so the address is built only on a press of share. Later spreads win: artwork
  // replaces keys of the same name from the share configuration.
  const address = () => newGenerateCloudinaryApiUrl({...share, ...artwork, listeningStats: statistics, fallbackImageUrl: fallback_image})
  // Top shows need at least four key art URLs; with three, or without a list, the section is left
  // out. A missing genre gets the default name. As in the share condition of the other stats
  // screen, both minutes and completed episodes must be above zero.
  return (
    <View style={styles.page}>
      <ScrollView bounces={false} contentContainerStyle={[styles.content, {paddingBottom}]}>
        <Header onBack={onBack} />
        <Welcome />
        <Highlights artwork={artwork} />
        <Episodes total={totalEpisodesCompleted} />
        <Time totalMinutes={totalMinutesListened} />
        <ListenerType totalMinutes={totalMinutesListened} />
        {(mostListenedShowKeyartUrl?.length ?? 0) >= 4 && <TopShows artwork={artwork} />}
        <OfAllTime artwork={artwork} />
        <Genre name={statistics.mostListenedGenre ?? DEFAULT_GENRE_NAME} />
        <Animal name={statistics.mostActiveListeningTimeOfDay} />
        <Closing />
        {totalMinutesListened > 0 && (totalEpisodesCompleted ?? 0) > 0 && (
          <ShareBlock
            onShare={isInstagramStory => shareSticker(address(), isInstagramStory)}
            isBusy={isBusy}
            promotionalText={promotional_text}
            buttonStyle={styles.button}
            buttonTextStyle="buttonLargeWhite"
            textStyle="listeningStatsTimes"
          />
        )}
      </ScrollView>
      {isBusy && <BusyLayer />}
    </View>
  )
}

/**
 * The content clips whatever its sections draw beyond the column, which is at most 480 wide.
 */
const styles = StyleSheet.create({
  page: {flex: 1, backgroundColor: colors.Peacock},
  content: {width: '100%', maxWidth: 480, alignSelf: 'center', overflow: 'hidden'},
  loader: {flex: 0, height: 200, marginTop: 50, backgroundColor: colors.Transparent},
  button: {backgroundColor: colors.Obsidian},
})
