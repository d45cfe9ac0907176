import {HistoryEpisodeFields, Images} from './shapes'

// An entry whose episode was replaced has no "episode". Use the first one of "oldEpisodes" then.

export const getListeningHistoryForSeries = `
query GetListeningHistoryForSeries($seriesID: ID!, $user: String) {
  listeningHistoryByUserAndSeries(sortDirection: ASC, seriesIDUpdatedAt: {beginsWith: {seriesID: $seriesID}}, user: $user, limit: 1000) {
    items {
      id episodeID percentageCompleted seriesID updatedAt
      episode { id }
      oldEpisodes { items { id } }
    }
    nextToken
  }
}`

export const continueListeningCard = `
query ListeningHistoryByUserAndSeries(
  $user: String, $seriesIDUpdatedAt: ModelListeningHistoryByUserAndSeriesCompositeKeyConditionInput, $sortDirection: ModelSortDirection,
  $filter: ModelListeningHistoryFilterInput, $limit: Int, $nextToken: String
) {
  listeningHistoryByUserAndSeries(
    user: $user, seriesIDUpdatedAt: $seriesIDUpdatedAt, sortDirection: $sortDirection, filter: $filter, limit: $limit, nextToken: $nextToken
  ) {
    items {
      id episodeID percentageCompleted updatedAt
      episode { ${HistoryEpisodeFields} }
      oldEpisodes { items { ${HistoryEpisodeFields} } }
    }
    nextToken
  }
}`

export const listeningHistoryByUserAndEpisodeMinimal = `
query ListeningHistoryByUserAndEpisodeMinimal($user: String, $episodeID: ModelIDKeyConditionInput, $nextToken: String) {
  listeningHistoryByUserAndEpisode(user: $user, episodeID: $episodeID, sortDirection: DESC, limit: 1000, nextToken: $nextToken) {
    items {
      id episodeID percentageCompleted updatedAt
      episode { id series { id frequency order seasonCount } }
      oldEpisodes { items { id series { id frequency order seasonCount } } }
    }
    nextToken
  }
}`

export const listeningHistoryByUserMinimal = `
query ListeningHistoryByUser(
  $user: String, $updatedAt: ModelStringKeyConditionInput, $sortDirection: ModelSortDirection,
  $filter: ModelListeningHistoryFilterInput, $limit: Int, $nextToken: String
) {
  listeningHistoryByUser(user: $user, updatedAt: $updatedAt, sortDirection: $sortDirection, filter: $filter, limit: $limit, nextToken: $nextToken) {
    items {
      id episodeID percentageCompleted updatedAt
      episode { id childFriendly series { id frequency order seasonCount } }
      oldEpisodes { items { id childFriendly series { id frequency order seasonCount } } }
    }
    nextToken
  }
}`

export const getListenerStats = `
query GetListenerStats($user: ID!, $year: String) {
  getListenerStats(user: $user, year: $year) {
    eoy {
      firstShow { id ${Images} title }
      mostListenedToShow { id ${Images} title }
      totalMinutesListened totalEpisodesCompleted
    }
  }
}`
