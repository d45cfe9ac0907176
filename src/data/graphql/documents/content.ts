import {EpisodeRowFields, Feeds, Images, OwnProgress, SeriesDetailFields} from './shapes'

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

export const getEpisodePlaybackToken = `
query GetEpisodePlaybackToken {
  getEpisodePlaybackToken { token }
}`

export const fetchSingleSeriesOrderAndImages = `
query FetchSingleSeriesOrderAndImages($id: ID!) {
  getSeries(id: $id) { id title ${Images} order }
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

export const getCuratedMixTitle = `
query GetCuratedMixTitle($curatedMixID: ID!) {
  getCuratedMix(id: $curatedMixID) { title id }
}`
