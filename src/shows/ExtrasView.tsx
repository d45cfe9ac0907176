import {useEffect, useMemo, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {shallowEqual} from 'react-redux'
import type {Episode, ImageAsset} from '#/data/content/records'
import {useAppSelector} from '#/data/store/hooks'
import {useIsEntitled} from '#/data/store/useIsEntitled'
import {Spinner} from '#/design/primitives/Spinner'
import {ifStillMounted} from '#/platform/async/staleResponses'
import {EpisodeRow, type SeriesAnalytics} from './episodes/EpisodeRow'
import {getLocalProgress, getNewestProgress, type PlacesById} from './episodes/progress'
import {type PreparedEpisode, prepareEpisodes, withProgress} from './episodes/rows'
import {recordExtrasVisit} from './extras'
import {LIST_MARGIN_HORIZONTAL} from './layout'

type ExtrasViewProps = {
  seriesID?: string
  /** Newest first. */
  extrasEpisodes?: Episode[]
  fallbackSeriesImage?: string | null
  listeningHistoryCloud?: PlacesById
  hasFetchedExtras: boolean
  fontScale: number
  seriesAnalytics: SeriesAnalytics
  seriesImages?: ImageAsset[] | null
  minimumEpisodeListHeight: number
}

const NO_EPISODES: Episode[] = []
const NO_PROGRESS: PlacesById = {}

/** A show's trailers. Stores the time of the visit, so that only newer ones are marked as new. */
export function ExtrasView({
  seriesID,
  extrasEpisodes = NO_EPISODES,
  fallbackSeriesImage,
  listeningHistoryCloud = NO_PROGRESS,
  hasFetchedExtras,
  fontScale,
  seriesAnalytics,
  seriesImages,
  minimumEpisodeListHeight,
}: ExtrasViewProps) {
  const isEntitled = useIsEntitled()
  const localProgress = useAppSelector(state => getLocalProgress(state.episodeList.episodes), shallowEqual)
  const [prepared, setPrepared] = useState<PreparedEpisode[]>([])

  useEffect(() => {
    if (seriesID) void recordExtrasVisit(seriesID)
  }, [seriesID])

  useEffect(() => ifStillMounted(prepareEpisodes({episodes: extrasEpisodes, isEntitled, fontScale}), setPrepared), [extrasEpisodes, isEntitled, fontScale])

  const rows = useMemo(() => {
    const progress = getNewestProgress({cloud: listeningHistoryCloud, local: localProgress})
    return prepared.map(episode => withProgress(episode, progress))
  }, [prepared, listeningHistoryCloud, localProgress])

  if (!seriesID) return null
  return (
    <View style={[styles.list, {minHeight: minimumEpisodeListHeight}]} testID="extras-list">
      {hasFetchedExtras ? (
        rows.map(row => (
          <EpisodeRow
            key={row.id}
            item={row}
            fallbackEpisodeImage={fallbackSeriesImage}
            fontScale={fontScale}
            seriesAnalytics={seriesAnalytics}
            seriesImages={seriesImages}
          />
        ))
      ) : (
        <Spinner />
      )}
    </View>
  )
}

const styles = StyleSheet.create({list: {marginHorizontal: LIST_MARGIN_HORIZONTAL, paddingBottom: 20}})
