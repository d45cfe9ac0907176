/*
 * Draws one episode as a tappable row: artwork and title, metadata with badges, a shortened
 * description, and a strip with play, progress and download controls. EpisodeRow collects playback
 * state, press handlers, artwork and entitlement from hooks, derives texts and heights from them,
 * and passes the results down to its child components. Playback state is read before the press
 * handlers because they take isPlaying. The text blocks get heights computed from font style, line
 * count and font scale before layout, so a row is equally tall whatever its description holds.
 */
import {useMemo} from 'react'
import {StyleSheet, TouchableOpacity, View} from 'react-native'
import {isAutomation} from '#/core/env'
import {
  formatDescription,
  formatDuration,
  getDurationDisplay,
  getEpisodeMetadata,
  getRemainingDurationDisplayForAccessibility,
} from '#/data/content/displayTexts'
import {isEpisodeExclusive} from '#/data/content/media'
import type {CuratedMix, Episode, ImageAsset, Season} from '#/data/content/records'
import {useAppSelector} from '#/data/store/hooks'
import {isLocked} from '#/data/store/selectors'
import {useIsEntitled} from '#/data/store/useIsEntitled'
import {generatePlayPauseButtonAccessibilitylabel} from '#/design/accessibility/labels'
import {AccessibilityRole, ImportantForAccessibility, importance} from '#/design/accessibility/vocabulary'
import {PROMO_BADGE_HEIGHT} from '#/design/episode/badgeSize'
import {DotSeparatedText} from '#/design/episode/DotSeparatedText'
import {PlayPauseButton} from '#/design/episode/PlayPauseButton'
import {PromoBadge} from '#/design/episode/PromoBadge'
import {getTextHeight, truncateByFullWords} from '#/design/measure'
import {HTML} from '#/design/primitives/HTML'
import {Image} from '#/design/primitives/Image'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {phone} from '#/platform/phone/phone'
import {DownloadEpisodeButton} from '#/playback/downloads/DownloadEpisodeButton'
import {
  CONTAINER_PADDING_HORIZONTAL,
  DESCRIPTION_FONT_STYLE,
  DESCRIPTION_NUMBER_OF_LINES,
  getRowContentWidth,
  IMAGE_MARGIN_RIGHT,
  IMAGE_WIDTH,
  TITLE_FONT_STYLE,
} from '../layout'
import {BadgeRow} from './badges'
import {ProgressDisplay} from './ProgressDisplay'
import {useArtwork, useEpisodePresses, usePlaybackState} from './useEpisodeRow'

/** Analytics properties of the show. */
export type SeriesAnalytics = {show_types?: string | null; series_title?: string | null; episodes_available?: number | null; screen_name: string}

/**
 * Only item is required. The defaults describe an unfinished, unserialized episode outside a
 * curated mix, at font scale 1.
 */
export type EpisodeRowProps = {
  /**
   * titleTruncated replaces the title when it is not empty. numLines must be the number of lines
   * that the shown title takes, since the title height is computed from it; a missing or zero
   * value counts as 1. playListIndex is printed below the title and lowers the title's limit from
   * three lines to two.
   */
  item: Episode & {titleTruncated?: string; numLines?: number; playListIndex?: string}
  /** Only displayed if the show is not serialized. */
  episodeNum?: number | null
  /**
   * Not displayed directly: it goes into usePlaybackState, and the row shows the isCompleted that
   * comes back.
   */
  isComplete?: boolean
  /**
   * When true, a label such as "Episode 12" is left out even if episodeNum is given. A null or 0
   * episodeNum leaves it out too.
   */
  isSerialized?: boolean
  fallbackEpisodeImage?: string | null
  /**
   * Only 0 drops the divider above the row, so a row without an index has one. The value also goes
   * into the test ID prefix of the play button, as in episode-3-.
   */
  index?: number
  /**
   * Enters the height calculations and the cut of the description, so code that works out row
   * heights in advance must use the same value.
   */
  fontScale?: number
  /**
   * Used only by the download button, which has tracking enabled.
   */
  seriesAnalytics?: SeriesAnalytics
  seriesImages?: ImageAsset[] | null
  isCuratedMix?: boolean
  /** In a playlist, the curated mix. */
  selectedSeason?: Season | CuratedMix | null
}

/** A row in the episode lists of the show page. */
export function EpisodeRow({
  item,
  episodeNum,
  isComplete = false,
  isSerialized = false,
  fallbackEpisodeImage,
  index,
  fontScale = 1,
  seriesAnalytics,
  seriesImages,
  isCuratedMix = false,
  selectedSeason,
}: EpisodeRowProps) {
  const isEntitled = useIsEntitled()
  const {isPlaying, progress, isCompleted} = usePlaybackState(item, isComplete)
  // The id of selectedSeason counts as a curated mix only if isCuratedMix is set. The trailing "||
  // null" turns both false and a missing id into null, so the hook gets either an id or null.
  const {onDetailsPress, onPlayPausePress, isWaiting} = useEpisodePresses({
    item,
    isPlaying,
    isCuratedMix,
    curatedMixId: (isCuratedMix && selectedSeason?.id) || null,
  })
  const artwork = useArtwork({item, seriesImages, fallbackEpisodeImage})

  // Two separate tests. isPlusOnly comes from the store and switches the controls: the play button
  // variant, its spoken label, and the upsell text in place of the progress. hasBadge marks the
  // title with the promo badge and the words read before it, and is false for entitled users
  // without looking at the episode.
  const isPlusOnly = useAppSelector(state => isLocked(state, item))
  const hasBadge = !isEntitled && isEpisodeExclusive({episode: item})
  // The shown and spoken title may be shortened, but the test ID of the row keeps the full
  // item.title.
  const title = item.titleTruncated || item.title
  // Height of the whole title block. Its row is at least IMAGE_WIDTH high, so that a one-line
  // title leaves room for the artwork. The promo badge is centred on the first line: with a height
  // of 40 for 2 lines, a line is 20 and its middle 10, so a badge 16 high would start at 10 - 8 =
  // 2.
  const titleHeight = getTextHeight({fontScale, fontStyle: TITLE_FONT_STYLE, numberOfLines: item.numLines || 1})
  const lineHeight = getTextHeight({fontScale, fontStyle: 'body14Muted', numberOfLines: 1})
  // This one duration, formatted with the user's entitlement, feeds the progress display, the
  // visible text and the spoken label, so the three agree on the length.
  const duration = formatDuration(item.duration, item.durationPlus, isEntitled)
  // Spoken with the play button. At progress 25 of an unfinished episode it is the remaining time;
  // at 0, or once completed, it is the full duration.
  const timeLeft =
    progress > 0 && !isCompleted ? getRemainingDurationDisplayForAccessibility({percentageCompleted: progress, duration}) : getDurationDisplay(duration, true)

  // Apart from the computed text heights, the spacing is constant: 10 + 10 padding, 4 + 8 around
  // the metadata, 8 + 48 for the controls, together 88. The divider's border of 1 is cancelled by
  // marginTop -1, so first and later rows take equal space. The 48 is 36 + 2 * 6 for the play
  // button and 28 + 2 * 10 for the download button. Under automation the accessible wrappers are
  // switched off, as they would group their children into single elements.
  return (
    <TouchableOpacity
      accessible={false}
      focusable={false}
      importantForAccessibility={ImportantForAccessibility.NO}
      onPress={onDetailsPress}
      style={[styles.row, index !== 0 && styles.divided]}
      testID={`episode-card-${item.title}`}
    >
      {/* The whole row can be pressed, but for screen readers and keyboards only this part is a button. */}
      <TouchableOpacity
        accessible={!isAutomation}
        accessibilityRole={AccessibilityRole.BUTTON}
        accessibilityHint="Tap to read more"
        onPress={onDetailsPress}
        style={styles.information}
      >
        <View style={[styles.titleRow, {height: Math.max(titleHeight, IMAGE_WIDTH)}]}>
          <Image source={artwork} style={styles.artwork} testID="episode-image" />
          <View style={[styles.titleColumn, {height: titleHeight + 2}]} accessibilityLabel={`${hasBadge ? 'Brimola Plus Episode,' : ''}${title}, `}>
            <Text textStyle={TITLE_FONT_STYLE} numberOfLines={item.playListIndex ? 2 : 3} style={styles.title} decodeXmlEntities testID="episode-title">
              {title}
            </Text>
            {item.playListIndex && (
              <Text textStyle="body10" style={styles.place} testID="playlist-index">
                {item.playListIndex}
              </Text>
            )}
            {hasBadge && (
              <View style={[styles.badge, {top: titleHeight / (item.numLines || 1) / 2 - PROMO_BADGE_HEIGHT / 2}]}>
                <PromoBadge episode={item} />
              </View>
            )}
          </View>
        </View>
        <View style={[styles.metadata, {height: lineHeight}]}>
          <DotSeparatedText
            elementOne={!isSerialized && episodeNum ? `Episode ${episodeNum}` : ''}
            elementOneTestID="episode-number"
            elementTwo={getEpisodeMetadata({episode: item, isPlusUser: isEntitled, isSerialized, excludeSeason: true, isCuratedMix})}
            elementTwoTestID="episode-metadata"
            textStyle="body14Muted"
          />
          <BadgeRow episode={item} />
        </View>
        <Description item={item} isEntitled={isEntitled} fontScale={fontScale} />
      </TouchableOpacity>
      <View style={styles.controls} accessible={phone.os === 'android' && !isAutomation}>
        <PlayPauseButton
          onPress={onPlayPausePress}
          isPlaying={isPlaying}
          isWaiting={isWaiting}
          useUnentitledPlayButton={isPlusOnly}
          color={colors.MediumGrey}
          circleFill={colors.OffWhite}
          containerStyle={styles.playButton}
          testIdPrefix={`episode-${index}-`}
          accessibilityLabel={generatePlayPauseButtonAccessibilitylabel({
            isPlaying,
            isEpisodeCompleted: isCompleted,
            exclusive: isPlusOnly,
            isEntitled,
            durationDisplayAccessibility: timeLeft,
          })}
        />
        {isPlusOnly ? (
          <Text
            textStyle="upsellPlayButton"
            style={styles.upsell}
            {...importance(ImportantForAccessibility.IF_NO_AUTOMATION_THEN_NO_HIDE_DESCENDANTS)}
            testID="episode-play-upsell"
          >
            PLAY WITH BRIMOLA+
          </Text>
        ) : (
          <ProgressDisplay
            percentageCompleted={progress}
            isEpisodeComplete={isCompleted}
            duration={duration}
            durationDisplay={getDurationDisplay(duration)}
            isPlaying={isPlaying}
            accessibilityElementsHidden={!isAutomation}
            {...importance(ImportantForAccessibility.IF_NO_AUTOMATION_THEN_NO_HIDE_DESCENDANTS)}
          />
        )}
        <View style={styles.space} />
        <DownloadEpisodeButton
          episode={item}
          style={styles.downloadButton}
          seriesAnalytics={seriesAnalytics}
          enableTracking
          noAccessibilityHint
          accessibilityLabel="Download the episode"
          accessibilityLabelDownloaded="Episode has been downloaded"
          accessibilityLabelCancelDownload="Cancel download"
        />
      </View>
    </TouchableOpacity>
  )
}

/** The start of the description. Truncated by an estimate, as measuring the text is too slow for long lists. */
function Description({item, isEntitled, fontScale}: {item: Episode; isEntitled: boolean; fontScale: number}) {
  const fullText = formatDescription(item.description, item.descriptionPlus, isEntitled)
  const shape = {fontStyle: DESCRIPTION_FONT_STYLE, numberOfLines: DESCRIPTION_NUMBER_OF_LINES, fontScale}
  // The height of DESCRIPTION_NUMBER_OF_LINES lines even if the text is shorter or empty, which
  // keeps the row height independent of the description.
  const height = getTextHeight(shape)
  // Progress changes render the row again; with this memo the text is cut again only when fullText
  // or the font scale changes. A change of entitlement arrives through fullText.
  const html = useMemo(
    () =>
      truncateByFullWords({fullText, width: getRowContentWidth(), fontStyle: DESCRIPTION_FONT_STYLE, numberOfLines: DESCRIPTION_NUMBER_OF_LINES, fontScale}),
    [fullText, fontScale],
  )
  // Because the cut is estimated, two more limits back it up: numberOfLines stops the text at the
  // last line, and the fixed height with hidden overflow clips whatever remains.
  return (
    <View style={[styles.description, {height}]} testID="episode-description">
      <Text textStyle={DESCRIPTION_FONT_STYLE} numberOfLines={DESCRIPTION_NUMBER_OF_LINES}>
        <HTML html={html} textStyle={DESCRIPTION_FONT_STYLE} />
      </Text>
    </View>
  )
}

// These heights must add up to `getRowHeight`, because the list does not measure its rows.
const styles = StyleSheet.create({
  row: {width: '100%', paddingHorizontal: CONTAINER_PADDING_HORIZONTAL, paddingBottom: 10},
  divided: {borderTopWidth: 1, borderTopColor: colors.Divider, marginTop: -1},
  information: {paddingTop: 10},
  titleRow: {flexDirection: 'row', alignItems: 'center'},
  artwork: {width: IMAGE_WIDTH, height: IMAGE_WIDTH, marginRight: IMAGE_MARGIN_RIGHT, borderRadius: 4},
  titleColumn: {flex: 1},
  title: {flexShrink: 1},
  place: {color: colors.Pale},
  badge: {position: 'absolute', left: 0},
  metadata: {flexDirection: 'row', alignItems: 'center', marginTop: 4, marginBottom: 8},
  description: {overflow: 'hidden'},
  controls: {flexDirection: 'row', alignItems: 'center', height: 48, marginTop: 8},
  playButton: {width: 36, height: 36, margin: 6},
  upsell: {marginLeft: 8},
  space: {flex: 1},
  downloadButton: {width: 28, height: 28, margin: 10},
})
