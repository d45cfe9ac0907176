/*
 * Configures the general EpisodeList for one season: which query to run, how to read its pages and
 * how to ask for the next one. Paging goes by token, through getNextToken.
 */
import {useMemo} from 'react'
import {FullOrBonusEpisodeFilter} from '#/data/api/episodes'
import {CLOUDINARY_SEASON_FALLBACK_IMAGE_WIDTH, getImageUrlByWidth, IMAGE_STANDARD_SIZES} from '#/data/content/artwork'
import {getEpisodesBySeason} from '#/data/graphql/documents/shows'
import type {ShowListProps} from './AllEpisodesList'
import {EpisodeList} from './EpisodeList'
import {getNextToken, readSeason} from './pages'

/** The full and bonus episodes of the selected season. */
export function SeasonsEpisodeList({fallbackSeriesImage, ...show}: ShowListProps) {
  const season = show.selectedSeason
  // Null if the season has no images or an empty list of them; the rows then fall back to the
  // image of the show.
  const seasonImage = useMemo(
    () =>
      season?.images?.length
        ? getImageUrlByWidth({images: season.images, width: IMAGE_STANDARD_SIZES.SMALL, cloudinaryWidth: CLOUDINARY_SEASON_FALLBACK_IMAGE_WIDTH})
        : null,
    [season],
  )
  // The props of the show are spread first, so the settings below win over props of the same name.
  // Without a season id the query is skipped, as it would have nothing to select by.
  return (
    <EpisodeList
      {...show}
      // The key remounts the list for another season, so that it starts at the top.
      key={season?.id}
      fallbackEpisodeImage={seasonImage || fallbackSeriesImage}
      query={getEpisodesBySeason}
      queryVariables={{seasonID: season?.id, filter: FullOrBonusEpisodeFilter}}
      skipQuery={!season?.id}
      useSort
      sortAsc="ASC"
      sortDesc="DESC"
      queryParseFunction={readSeason}
      fetchMoreVariables={getNextToken}
      testIdSuffix="seasons"
    />
  )
}
