import {memo} from 'react'
import {StyleSheet, View} from 'react-native'
import {useEpisodeFacts} from '#/catalogue/featured/useEpisodeFacts'
import {decode} from '#/core/text'
import {EVENTS} from '#/data/analytics/events'
import {QUERY_ID_TYPE} from '#/data/analytics/origin'
import {getShowTypes} from '#/data/analytics/playerAttributes'
import {trackEvent} from '#/data/analytics/track'
import {getEpisodeImage} from '#/data/content/artwork'
import {formatDescription} from '#/data/content/displayTexts'
import {ITEM_TYPES} from '#/data/content/media'
import {SCREEN_EPISODE} from '#/data/screens'
import {putSearchHistory} from '#/data/search/searchHistory'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {isCurrentEpisode} from '#/data/store/selectors'
import {BadgeRow} from '#/design/episode/BadgeRow'
import {DotSeparatedText} from '#/design/episode/DotSeparatedText'
import {PromoBadge} from '#/design/episode/PromoBadge'
import {TouchableText} from '#/design/primitives/TouchableText'
import {WaitingRing} from '#/design/primitives/WaitingRing'
import {colors} from '#/design/tokens/colors'
import {useWaiting} from '#/design/useWaiting'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {navigateToPlayerWithEpisodeId} from '#/playback/player/entry'
import type {EpisodeResult} from '../records'
import {Playing} from './Playing'
import {ARTWORK_WIDTH, Description, IMAGE_WIDTH, ResultRow} from './ResultRow'

export const SearchCardEpisode = memo(({item}: {item?: EpisodeResult}) => (item ? <EpisodeCard item={item} /> : null))

function EpisodeCard({item}: {item: EpisodeResult}) {
  const {id, title, images, series, queryID} = item
  const dispatch = useAppDispatch()
  const {navigate} = useBrimolaNavigation()
  const {isWaiting, waitFor} = useWaiting()
  const isCurrent = useAppSelector(state => isCurrentEpisode(state, id))
  const {isPlusUser, metadata, duration, hasVideo} = useEpisodeFacts(item, false)

  const image = getEpisodeImage({episode: item, images, width: IMAGE_WIDTH})
  const showTypes = getShowTypes(series?.genres)

  const report = () =>
    trackEvent(
      EVENTS.SEARCH_RESULTS_SELECTED,
      {screen_name: 'Search', series_title: series?.title, episode_title: title, search_result_type: 'Episode', show_types: showTypes, episode_id: id},
      QUERY_ID_TYPE.EPISODE,
    )
  const open = () => {
    report()
    dispatch(putSearchHistory({resultType: ITEM_TYPES.EPISODE, id, title: title ?? '', image, seriesTitle: series?.title ?? undefined, showTypes, queryID}))
    void waitFor(dispatch(navigateToPlayerWithEpisodeId({episodeID: id, includeQueryID: QUERY_ID_TYPE.EPISODE})))
  }
  const openDetails = () => {
    report()
    navigate(SCREEN_EPISODE, {episodeID: id})
  }

  return (
    <ResultRow
      title={title}
      titleTestID="search-result-episode-title"
      image={image}
      imageTestID="search-result-episode-image"
      overlay={
        <>
          {isCurrent && (
            <View style={styles.playing}>
              <Playing />
            </View>
          )}
          {isWaiting && <WaitingRing />}
        </>
      }
      above={
        <View style={styles.facts}>
          <PromoBadge episode={item} />
          <DotSeparatedText
            elementOne={metadata}
            elementOneTestID="search-result-episode-date"
            elementTwo={duration}
            elementTwoTestID="search-result-episode-duration"
          />
        </View>
      }
      below={
        <TouchableText
          text="Details"
          accessibilityLabel={`Details of ${decode(title)}`}
          onPress={openDetails}
          textStyle={styles.detailsText}
          maxFontSizeMultiplier={1.25}
          containerStyle={styles.details}
          hitSlop={SLOP}
        />
      }
      onPress={open}
      style={isCurrent && styles.current}
      testID="episode-result"
    >
      <BadgeRow explicit={item.explicit} video={hasVideo} />
      <Description html={formatDescription(item.description, item.descriptionPlus, isPlusUser)} numberOfLines={2} testID="search-result-episode-description" />
    </ResultRow>
  )
}

const SLOP = {top: 8, bottom: 8, left: 12, right: 12}
const GLYPH = 32

const styles = StyleSheet.create({
  current: {backgroundColor: colors.Black40, borderRadius: 4},
  playing: {position: 'absolute', top: -GLYPH / 2, left: -GLYPH / 2, width: GLYPH, height: GLYPH},
  facts: {flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center'},
  details: {alignSelf: 'flex-start', marginLeft: ARTWORK_WIDTH + 12, paddingVertical: 4},
  detailsText: {fontSize: 12},
})
