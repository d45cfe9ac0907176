import {EpisodeRowFields, Feeds, Images, OwnProgress, SeriesDetailFields, ShowEpisodeFields} from './shapes'

export const getEpisode = `
query GetEpisode($id: ID!, $user: String) {
  getEpisode(id: $id) {
    id ${Images} description descriptionPlus duration durationPlus episodeNumber episodeType historyEpisodeId explicit
    media { url { url contentType } }
    mediaPlus { url { url contentType featureName } }
    mediaFeatureKeywords publishDate publishDatePlus releaseDate seasonID seriesID slug title
    ${OwnProgress}
    season { id cinemagraphs { url } ${Images} seasonNumber seriesID title }
    series {
      ${SeriesDetailFields}
      videoTrailers { url contentType }
      favorites(userStatus: {eq: {status: active, user: $user}}) { items { id seriesID status user } nextToken }
    }
  }
}`

export const getEpisodeForDownload = `
query GetEpisodeForDownload($id: ID!, $user: String) {
  getEpisode(id: $id) {
    ${EpisodeRowFields} historyEpisodeId seasonID seriesID slug
    media { url { contentType } }
    mediaPlus { url { contentType } }
    ${OwnProgress}
    season { id cinemagraphs { url } ${Images} seasonNumber }
    series { ${SeriesDetailFields} }
  }
}`

export const episodesBySeries = `
query EpisodesBySeries(
  $seriesID: ID, $releaseDate: ModelStringKeyConditionInput, $sortDirection: ModelSortDirection,
  $filter: ModelEpisodeFilterInput, $limit: Int, $nextToken: String, $user: String
) {
  episodesBySeries(
    seriesID: $seriesID, releaseDate: $releaseDate, sortDirection: $sortDirection, filter: $filter, limit: $limit, nextToken: $nextToken
  ) {
    items {
      id ${Images} description descriptionPlus duration durationPlus episodeNumber episodeType explicit mediaFeatureKeywords
      media { url { url contentType style } resolution }
      mediaPlus { url { url contentType featureName style } resolution }
      publishDate publishDatePlus releaseDate seasonID seriesID title
      ${OwnProgress}
      listeningHistory(user: {eq: $user}, sortDirection: DESC) { items { seriesID user saved } }
      season {
        id cinemagraphs { url contentType } description descriptionPlus ${Images} seasonNumber seriesID title
        episodes { nextToken }
      }
      series { id childFriendly order title ${Images} }
    }
    nextToken
  }
}`

export const allEpisodesBySeries = `
query AllEpisodesBySeries(
  $seriesID: ID, $releaseDate: ModelStringKeyConditionInput, $sortDirection: ModelSortDirection,
  $filter: ModelEpisodeFilterInput, $nextToken: String
) {
  episodesBySeries(
    seriesID: $seriesID, releaseDate: $releaseDate, sortDirection: $sortDirection, filter: $filter, limit: 10000, nextToken: $nextToken
  ) {
    items {
      id episodeNumber explicit historyEpisodeId mediaFeatureKeywords
      ${Feeds}
      season { id seasonNumber }
    }
    nextToken
  }
}`

export const getEpisodesBySeason = `
query GetEpisodesBySeason($seasonID: ID!, $filter: ModelEpisodeFilterInput, $nextToken: String, $sortDirection: ModelSortDirection) {
  episodesBySeason(seasonID: $seasonID, filter: $filter, nextToken: $nextToken, sortDirection: $sortDirection) {
    items { ${EpisodeRowFields} }
    nextToken
  }
}`

export const getEpisodesWithOffset = `
query GetEpisodesWithOffset(
  $filter: SearchableEpisodeFilterInput, $sortDirection: SearchableSortDirection, $sortField: SearchableEpisodeSortableFields,
  $limit: Int, $from: Int
) {
  searchEpisodes(filter: $filter, sort: {direction: $sortDirection, field: $sortField}, limit: $limit, from: $from) {
    items { ${EpisodeRowFields} }
  }
}`

export const searchEpisodes = `
query SearchEpisodes(
  $filter: SearchableEpisodeFilterInput, $sortDirection: SearchableSortDirection, $sortField: SearchableEpisodeSortableFields,
  $limit: Int, $nextToken: String, $from: Int, $user: String
) {
  searchEpisodes(filter: $filter, sort: {direction: $sortDirection, field: $sortField}, limit: $limit, nextToken: $nextToken, from: $from) {
    items {
      id duration durationPlus episodeNumber episodeType ${Images} publishDate publishDatePlus releaseDate seasonID seriesID title
      ${OwnProgress}
      season { id seasonNumber }
    }
    nextToken total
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

export const getEpisodePlaybackToken = `
query GetEpisodePlaybackToken {
  getEpisodePlaybackToken { token }
}`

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

export const fetchSingleSeries = `
query FetchSingleSeries($id: ID!) {
  getSeries(id: $id) { id images { url width } }
}`

export const fetchSingleSeriesOrderAndImages = `
query FetchSingleSeriesOrderAndImages($id: ID!) {
  getSeries(id: $id) { id title ${Images} order }
}`

export const getSeriesIDfromSlug = `
query GetSeriesIDFromSlug($slug: String) {
  getSeriesBySlug(slug: $slug) { items { id } }
}`

export const seasonsBySeries = `
query SeasonsBySeries(
  $seriesID: ID, $seasonNumber: ModelIntKeyConditionInput, $sortDirection: ModelSortDirection,
  $filter: ModelSeasonFilterInput, $limit: Int, $nextToken: String
) {
  seasonsBySeries(
    seriesID: $seriesID, seasonNumber: $seasonNumber, sortDirection: $sortDirection, filter: $filter, limit: $limit, nextToken: $nextToken
  ) {
    items {
      id episodeCount episodeCountFull ${Images}
      episodes { items { id episodeType media { url { url } } mediaPlus { url { url } } } }
      series { id }
      seasonNumber title
    }
    nextToken
  }
}`

export const getCuratedMix = `
query GetCuratedMix($curatedMixID: ID!, $nextToken: String, $user: String) {
  getCuratedMix(id: $curatedMixID) {
    title id description
    curatedMixEpisodes(nextToken: $nextToken) {
      items {
        id episodeId
        episode {
          title description descriptionPlus duration durationPlus historyEpisodeId id episodeType episodeNumber explicit
          ${Images} mediaFeatureKeywords
          ${Feeds}
          publishDate publishDatePlus releaseDate
          season { id seasonNumber ${Images} }
          series { id title childFriendly order ${Images} }
          seriesID
          ${OwnProgress}
        }
      }
      nextToken
    }
  }
}`
