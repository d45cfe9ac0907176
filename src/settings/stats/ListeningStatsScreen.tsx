/*
 * Loads the listening totals of a configured year and shows them with the top show, the first show
 * and a share block. The data has three states that decide the whole screen: undefined while
 * loading shows a spinner, null after a failure shows the retry page, and an object shows the
 * statistics. Sharing builds the address of a sticker from the configuration and the statistics at
 * the moment of the press. While that runs, a busy layer covers the page.
 */
import {useCallback} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'
import arrow from '#/assets/images/listeningStats/ARROW.png'
import episodesIcon from '#/assets/images/listeningStats/EPISODES.png'
import firstIcon from '#/assets/images/listeningStats/FIRST.png'
import banner from '#/assets/images/listeningStats/listening-stats-banner.jpg'
import stopwatch from '#/assets/images/listeningStats/STOPWATCH.png'
import topIcon from '#/assets/images/listeningStats/TOP.png'
import {errorText, warn} from '#/core/logger/logger'
import {decode} from '#/core/text'
import {getListeningStatsByUser} from '#/data/api/listeningHistory'
import {getSeriesImage} from '#/data/content/artwork'
import type {Series} from '#/data/content/records'
import {useAsyncData} from '#/data/hooks/useAsyncData'
import {SCREEN_SETTINGS_LISTENING_STATS} from '#/data/screens'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Image} from '#/design/primitives/Image'
import {Loader} from '#/design/primitives/Loader'
import {colors} from '#/design/tokens/colors'
import {useBottomInset} from '#/design/useBottomInset'
import {backButton, HeaderIcons} from '#/design/widgets/HeaderIcons'
import {RadialGradientSVG} from '#/design/widgets/RadialGradientSVG'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {useCurrentScreen} from '#/navigation/useCurrentScreen'
import {BusyLayer} from '../BusyLayer'
import {ShareBlock} from './ShareBlock'
import {StatsMissing} from './StatsMissing'
import {StatText} from './StatText'
import {generateCloudinaryApiUrl} from './stickers'
import {useShareSticker} from './useShareSticker'
import {useStatsConfig} from './useStatsConfig'
import {type EndOfYearStats, formatTotal} from './yearInReview'

/**
 * Stands for a user without any history, so that an empty answer shows zeros instead of the retry
 * page that null leads to.
 */
const NO_STATS: EndOfYearStats = {totalMinutesListened: 0, totalEpisodesCompleted: 0}

/**
 * Never rejects: an error is logged and becomes null, which the screen reads as failed. An empty
 * answer becomes NO_STATS through ??, so null keeps that single meaning.
 */
async function fetchStatistics(year?: number | null): Promise<EndOfYearStats | null> {
  try {
    return (await getListeningStatsByUser(year)) ?? NO_STATS
  } catch (failure) {
    warn('ListeningStatsScreen', {error: errorText(failure)})
    return null
  }
}

/** The user's top show, first show and totals of the year. */
export function ListeningStatsScreen() {
  const {goBack} = useBrimolaNavigation()
  const {year, share, promotional_text, ...header} = useStatsConfig()
  // useCallback keeps the identity of the fetch function while the year stays the same. An inline
  // function would be a new one on each render.
  const {data: statistics, retry} = useAsyncData(useCallback(() => fetchStatistics(year), [year]))
  const {isBusy, shareSticker} = useShareSticker()
  const paddingBottom = useBottomInset()
  useCurrentScreen(SCREEN_SETTINGS_LISTENING_STATS)

  // This return has to stay below the hooks, since React needs the same hooks in the same order on
  // each render. The check is for null alone, because undefined means the answer is still on its
  // way.
  if (statistics === null) return <StatsMissing onBack={goBack} onRetry={retry} />
  // Border values for the banner, from the remote configuration. The picture itself falls back to
  // the bundled banner when header_image is empty, and the local flag follows the same test.
  const frame = {borderRadius: header.header_border_radius, borderWidth: header.header_border_width, borderColor: header.header_border_color}
  // Sharing needs both totals above zero: 120 minutes with 0 completed episodes hides the block.
  // Missing totals count as 0, as do statistics that are still loading.
  const hasListened = (statistics?.totalEpisodesCompleted ?? 0) > 0 && (statistics?.totalMinutesListened ?? 0) > 0
  return (
    <View style={styles.page}>
      <View style={StyleSheet.absoluteFill}>
        <RadialGradientSVG colorTop={colors.Kelp} colorBottom={colors.Daintree} rectX="-50%" rectWidth="200%" />
      </View>
      <ScrollView bounces={false} contentContainerStyle={[styles.content, {paddingBottom}]}>
        <HeaderIcons leftIcons={[backButton(goBack, undefined, 'Back button')]} />
        <View
          accessible
          accessibilityRole={AccessibilityRole.HEADER}
          accessibilityLabel="Listening Stats"
          style={styles.banner}
          testID="listening-stats-header-image"
        >
          <Image
            source={header.header_image ? {uri: header.header_image} : banner}
            local={!header.header_image}
            resizeMode="contain"
            style={[styles.bannerPicture, frame]}
          />
        </View>
        {statistics ? (
          <>
            <Shows statistics={statistics} />
            <Totals statistics={statistics} />
            {hasListened && (
              <ShareBlock
                onShare={isInstagramStory => shareSticker(generateCloudinaryApiUrl({...share, listeningStats: statistics}), isInstagramStory)}
                isBusy={isBusy}
                promotionalText={promotional_text}
              />
            )}
          </>
        ) : (
          <Loader containerStyle={styles.loader} />
        )}
      </ScrollView>
      {isBusy && <BusyLayer />}
    </View>
  )
}

/**
 * The rows mirror each other: the top show has its artwork at the right end and the first show at
 * the left. One arrow picture serves both, flipped in the first row.
 */
const Shows = ({statistics: {mostListenedToShow, firstShow}}: {statistics: EndOfYearStats}) => (
  <>
    <View style={styles.show}>
      <Image local source={topIcon} style={styles.icon} />
      <StatText text="YOUR TOP SHOW" textStyle="heading20" fitLines={2} style={styles.top} />
      <Image local source={arrow} style={[styles.arrow, styles.mirrored]} />
      <ShowArtwork show={mostListenedToShow} />
    </View>
    <View style={[styles.show, styles.band]}>
      <ShowArtwork show={firstShow} />
      <Image local source={arrow} style={styles.arrow} />
      <StatText text="YOUR FIRST SHOW" textStyle="heading20" fitLines={2} style={styles.first} />
      <Image local source={firstIcon} style={styles.icon} />
    </View>
  </>
)

/**
 * Either show can be missing. The card is then drawn without a source, which keeps the layout of
 * the row. The title goes through decode before it becomes the spoken label.
 */
function ShowArtwork({show}: {show?: Partial<Series> | null}) {
  const source = show && getSeriesImage({series: show, width: 264})
  return (
    <View style={styles.card}>
      <Image source={source} style={styles.artwork} accessibilityLabel={decode(show?.title)} />
    </View>
  )
}

const Totals = ({statistics: {totalMinutesListened, totalEpisodesCompleted}}: {statistics: EndOfYearStats}) => (
  <View style={styles.totals}>
    <Total icon={stopwatch} name="TOTAL MINUTES LISTENED" total={totalMinutesListened} testID="listening-stats-total-minutes" />
    <Total icon={episodesIcon} name="TOTAL EPISODES COMPLETED" total={totalEpisodesCompleted} testID="listening-stats-total-episodes" />
  </View>
)

/**
 * The icon is a number because React Native represents a bundled image that way. A missing total
 * is left to formatTotal.
 */
const Total = ({icon, name, total, testID}: {icon: number; name: string; total?: number | null; testID: string}) => (
  <View style={styles.total}>
    <View style={styles.totalName}>
      <Image local source={icon} style={styles.totalIcon} />
      <StatText text={name} textStyle="condensed14semibold" fitLines={2} style={styles.totalText} />
    </View>
    <StatText textStyle="heading24White" fitLines={1} style={styles.value} testID={testID}>
      {formatTotal(total)}
    </StatText>
  </View>
)

/**
 * Some sizes belong together. The totals move up by 50, half of their height of 100, and the band
 * reserves the same 50 as bottom padding, so its artwork stays uncovered; change these together.
 * Two totals of 45% leave 10% for three even gaps: at the full width of 480 that is 216 each and
 * 16 per gap. The artwork has a fixed aspect ratio and no fixed height, so it stays square when it
 * shrinks.
 */
const styles = StyleSheet.create({
  page: {flex: 1, backgroundColor: colors.Daintree},
  content: {width: '100%', maxWidth: 480, minHeight: 900, alignSelf: 'center'},
  banner: {height: 180, marginTop: 12, paddingHorizontal: 20},
  // Fills the space beside a picture with another aspect ratio.
  bannerPicture: {width: '100%', height: '100%', backgroundColor: colors.Daintree},
  loader: {flex: 0, height: 200, marginTop: 50, backgroundColor: colors.Transparent},
  show: {flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 6, paddingHorizontal: 16, paddingVertical: 20},
  // The totals overlap its bottom.
  band: {height: 230, paddingTop: 0, paddingBottom: 50, backgroundColor: colors.Antigua},
  icon: {width: 55, height: 55},
  arrow: {width: 35, height: 35},
  mirrored: {transform: [{scaleX: -1}]},
  // Shrinks on narrow phones.
  artwork: {width: 140, height: 'auto', flexShrink: 1, aspectRatio: 1, borderRadius: 4},
  card: {flexDirection: 'row', alignItems: 'center', flexShrink: 1},
  top: {width: 100, flexShrink: 1},
  first: {width: 110, flexShrink: 1, textAlign: 'right'},
  totals: {flexDirection: 'row', justifyContent: 'space-evenly', marginTop: -50},
  total: {
    width: '45%',
    height: 100,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: colors.White,
    borderRadius: 25,
    backgroundColor: colors.Daintree,
  },
  totalName: {flexDirection: 'row', alignItems: 'center', gap: 4, paddingHorizontal: 8},
  totalIcon: {width: 50, height: 50},
  totalText: {flex: 1, lineHeight: 18, color: colors.White},
  value: {color: colors.Antigua},
})
