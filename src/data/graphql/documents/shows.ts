/*
 * Holds the queries for a show, its seasons and its episode lists. They page in different ways:
 * some pass on a `nextToken`, one counts an offset, and the first screen is loaded in a single
 * request. Lists for rows use `EpisodeRowFields`, while the first request takes the smaller
 * `ShowEpisodeFields`.
 */
import {EpisodeRowFields, Images, ShowEpisodeFields} from './shapes'

/**
 * `$includeSelectedSeason` switches between two shapes of answer. False gives `firstEpisodes` and
 * `lastEpisodes`, true gives only `selectedSeasonEpisodes`; a reader must expect the others to be
 * absent. The first two read the same list from both ends, so short shows overlap: with 15
 * episodes, a limit of 10 and no filter, 5 are in both. The aliases are required, since one field
 * with different arguments can't appear twice under one name.
 */
export const getShowScreenDataByID = `
query GetShowScreenDataByID(
  $seriesID: ID!, $filter: ModelEpisodeFilterInput, $limit: Int, $selectedSeason: ID, $includeSelectedSeason: Boolean!
) {
  getSeries(id: $seriesID) {
    id adFreeEpisodesAvailable
    curatedMix { items { curatedMix { id title images { url } } } }
    description descriptionPlus episodeCountBonus episodeCountFull episodeCountTrailer
    exclusive exclusiveSeasons exclusiveEarlyAccessEpisodes exclusiveBonusEpisodes explicit featuredEpisode featuredSeason genreKeywords
    hosts { items { host { id portrait { url height width } bio name socialLinks { url platform } } } }
    ${Images} mediaFeatureKeywords order slug title seasonCount
    seasons(limit: 1000) { items { id episodeCountFull episodeCountBonus seasonNumber title ${Images} } }
  }
  firstEpisodes: episodesBySeries(seriesID: $seriesID, filter: $filter, sortDirection: ASC, limit: $limit) @skip(if: $includeSelectedSeason) {
    items { ${ShowEpisodeFields} }
  }
  lastEpisodes: episodesBySeries(seriesID: $seriesID, filter: $filter, sortDirection: DESC, limit: $limit) @skip(if: $includeSelectedSeason) {
    items { ${ShowEpisodeFields} }
  }
  selectedSeasonEpisodes: episodesBySeason(seasonID: $selectedSeason, filter: $filter) @include(if: $includeSelectedSeason) {
    items { ${ShowEpisodeFields} }
  }
}`

/**
 * Pass the `nextToken` of one answer to get the next page, with the other variables unchanged; a
 * null token marks the end.
 */
export const getEpisodesBySeason = `
query GetEpisodesBySeason($seasonID: ID!, $filter: ModelEpisodeFilterInput, $nextToken: String, $sortDirection: ModelSortDirection) {
  episodesBySeason(seasonID: $seasonID, filter: $filter, nextToken: $nextToken, sortDirection: $sortDirection) {
    items { ${EpisodeRowFields} }
    nextToken
  }
}`

/**
 * Skips `$from` matches, so 40 with a limit of 20 asks for the third page. The answer has no token
 * and no total: the caller must keep count.
 */
export const getEpisodesWithOffset = `
query GetEpisodesWithOffset(
  $filter: SearchableEpisodeFilterInput, $sortDirection: SearchableSortDirection, $sortField: SearchableEpisodeSortableFields,
  $limit: Int, $from: Int
) {
  searchEpisodes(filter: $filter, sort: {direction: $sortDirection, field: $sortField}, limit: $limit, from: $from) {
    items { ${EpisodeRowFields} }
  }
}`

// Of the three types only "trailer" sorts after "full".
export const getExtrasBySeries = `
query GetExtrasBySeries($seriesID: ID!, $nextTokenTrailer: String) {
  episodesTrailer: episodesBySeriesAndType(episodeType: {gt: "full"}, seriesID: $seriesID, limit: 10000, nextToken: $nextTokenTrailer) {
    items { ${EpisodeRowFields} season { id ${Images} } }
    nextToken
  }
}`

export const fetchSingleSeries = `
query FetchSingleSeries($id: ID!) {
  getSeries(id: $id) { id images { url width } }
}`

/**
 * Answers with a list, which is empty for an unknown slug, so check it before using the first id.
 */
export const getSeriesIDfromSlug = `
query GetSeriesIDFromSlug($slug: String) {
  getSeriesBySlug(slug: $slug) { items { id } }
}`
