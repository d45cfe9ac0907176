import {useMemo} from 'react'
import type {Season} from '#/data/content/records'
import {getEpisodesWithOffset} from '#/data/graphql/documents/shows'
import {EpisodeList, type SharedListProps} from './EpisodeList'
import {getAllEpisodesVariables, getNextOffset, readAllEpisodes} from './pages'

export type ShowListProps = SharedListProps & {
  seasons: readonly Season[]
  featuredEpisode?: string | number | null
  fallbackSeriesImage?: string | null
  isSerialized: boolean
  hasSeasons: boolean
  selectedSeason?: Season
  episodeCountFull?: number | null
  episodeCountBonus?: number | null
  episodeCountTrailer?: number | null
}

/** All full and bonus episodes of a show. */
export function AllEpisodesList({fallbackSeriesImage, ...show}: ShowListProps) {
  const queryVariables = useMemo(() => getAllEpisodesVariables(show.seriesID), [show.seriesID])
  return (
    <EpisodeList
      {...show}
      fallbackEpisodeImage={fallbackSeriesImage}
      query={getEpisodesWithOffset}
      queryVariables={queryVariables}
      useSort
      queryParseFunction={readAllEpisodes}
      fetchMoreVariables={getNextOffset}
      testIdSuffix="all-episodes"
    />
  )
}
