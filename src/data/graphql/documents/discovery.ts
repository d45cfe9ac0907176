import {CuratedMixCardFields, EpisodeCardFields, Images, SeasonCardFields, SeriesCardFields, SeriesDetailFields} from './shapes'

const DiscoveryItemFields = `
  id
  season {
    ${SeasonCardFields}
    cinemagraphs { url contentType } description descriptionPlus seasonNumber episodeCountFull episodeCountBonus episodeCountTrailer
    episodes { nextToken }
  }
  episode { ${EpisodeCardFields} description descriptionPlus historyEpisodeId season { ${Images} } }
  curatedMix { ${CuratedMixCardFields} }
  series { ${SeriesCardFields} ${SeriesDetailFields} videoTrailers { url contentType } }`

export const getDiscoveryScreen = `
query GetDiscoveryScreen($id: ID!, $limit: Int, $user: String) {
  getDiscoveryScreen(id: $id) {
    coverImageInternalUrl coverImageUrl description id imageInternalUrl imageUrl status title
    discoveryScreenRows {
      items {
        id indexType logicType order rowType shouldDisplayRanking title dynamicContentCollectionConfId
        items(limit: $limit) { items { ${DiscoveryItemFields} } }
      }
    }
  }
}`

export const listDiscoveryScreens = `
query ListDiscoveryScreens {
  listDiscoveryScreens(filter: {status: {eq: "published"}}) {
    items { coverImageInternalUrl coverImageUrl description id imageInternalUrl imageUrl order status title }
  }
}`

export const seriesGenresByGenre = `
query SeriesGenresByGenre(
  $genreID: ID, $seriesID: ModelIDKeyConditionInput, $sortDirection: ModelSortDirection,
  $filter: ModelSeriesGenreFilterInput, $limit: Int, $nextToken: String
) {
  seriesGenresByGenre(
    genreID: $genreID, seriesID: $seriesID, sortDirection: $sortDirection, filter: $filter, limit: $limit, nextToken: $nextToken
  ) {
    items {
      id seriesID genreID createdAt updatedAt
      genre { id description name createdAt updatedAt series { nextToken } }
      series {
        id adFreeEpisodesAvailable cinemagraphs { url contentType } description descriptionPlus curatedMixCount
        episodeCount episodeCountFull episodeCountBonus episodeCountTrailer
        episodeCountStandard episodeCountStandardFull episodeCountStandardBonus episodeCountStandardTrailer
        episodeCountPlus episodeCountPlusFull episodeCountPlusBonus episodeCountPlusTrailer
        exclusive exclusiveSeasons exclusiveEarlyAccessEpisodes exclusiveBonusEpisodes
        favorites { nextToken }
        featuredEpisode featuredSeason frequency
        images { url height width source style }
        order seasonCount seasonality slug seriesPopularityId title
        videoTrailers { url contentType }
        keywords genreKeywords genreExternal networkKeywords mediaFeatureKeywords latestEpisodeReleaseDate explicit
        latestMonthlyPopularity latestMonthlyPopularityGB latestDailyPopularityUS latestDailyPopularityGB
        language childFriendly markets plusFeedId spotifyShowId seriesType relatedSeries relatedSeriesLastUpdated createdAt updatedAt
        curatedMix { nextToken }
        episodes { nextToken }
        episodePopularity { nextToken }
        episodeReleases { nextToken }
        genres { nextToken }
        hosts { nextToken }
        networks { nextToken }
        seasons { nextToken }
        seasonPopularity { nextToken }
        contentCollections { nextToken }
        popularity { id allTime daily monthly sourceSeriesID weekly updatedAt createdAt }
        popularityGB { id allTime daily monthly sourceSeriesID weekly updatedAt createdAt }
      }
    }
    nextToken
  }
}`

// The field really has a double s in its name.
export const searchSeries = `
query SearchSeries($filter: SearchableSeriesFilterInput, $sort: SearchableSeriesSortInput, $limit: Int, $nextToken: String, $from: Int) {
  searchSeriess(filter: $filter, sort: $sort, limit: $limit, nextToken: $nextToken, from: $from) {
    items { id images { url width } title childFriendly }
    nextToken total
  }
}`
