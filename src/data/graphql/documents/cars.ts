import {Images, OwnProgress} from './shapes'

export const fetchCarplayDynamicEpisodes = `
query FetchCarplayDynamicEpisodes($limit: Int, $user: String) {
  newEpisodes: getNewEpisodesFromMyShowsCollectionData(limit: 100) {
    items {
      id duration durationPlus episodeNumber episodeType episodeTypeString ${Images}
      ${OwnProgress}
      publishDate publishDatePlus releaseDate seasonID seriesID title
      season { id seasonNumber }
      series { id childFriendly ${Images} order }
    }
  }
  continueListening: getContinueListeningCollectionData(limit: $limit) {
    items {
      id duration durationPlus episodeNumber episodeType ${Images}
      ${OwnProgress}
      publishDate publishDatePlus releaseDate
      season { id seasonNumber }
      series { id childFriendly ${Images} order }
      slug title
    }
  }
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
