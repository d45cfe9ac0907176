import {CuratedMixCardFields, Genres, Images, OwnHistory, SeriesDetailFields} from './shapes'

const HomeItemFields = `
  id marketingTag header exclusiveSeason
  action { actionType destination metadata }
  order tab ctaLabel ${Images}
  curatedMix { ${CuratedMixCardFields} }
  episode {
    id episodeNumber explicit mediaFeatureKeywords duration durationPlus publishDate publishDatePlus ${Images}
    ${OwnHistory} { items { id percentageCompleted } }
    title
    season { id seasonNumber }
    series { id title videoTrailers { url } ${Images} order ${Genres} }
  }
  season {
    id ${Images} episodeCount episodeCountFull seriesID
    series { id title videoTrailers { url } ${Images} ${Genres} }
    title
  }
  series {
    id exclusive exclusiveSeasons exclusiveEarlyAccessEpisodes exclusiveBonusEpisodes adFreeEpisodesAvailable ${Images}
    seasonCount episodeCount episodeCountFull ${Genres}
    seasons(limit: 10000) { items { id } }
    videoTrailers { url }
    title
  }`

const DiscoveryItemFields = `
  id
  season {
    id cinemagraphs { url contentType } description descriptionPlus ${Images} seasonNumber seriesID title
    episodes { nextToken }
    series { id title ${Images} }
    episodeCount episodeCountFull episodeCountBonus episodeCountTrailer
  }
  episode {
    title description descriptionPlus duration durationPlus historyEpisodeId id episodeType episodeNumber explicit mediaFeatureKeywords ${Images}
    media { url { url } }
    mediaPlus { url { url } }
    publishDate publishDatePlus releaseDate
    season { id seasonNumber ${Images} }
    series { id title ${Images} order ${Genres} }
  }
  curatedMix { ${CuratedMixCardFields} }
  series { ${SeriesDetailFields} episodeCount episodeCountFull videoTrailers { url contentType } }`

export const fetchHomeScreenByType = `
query GetHomeScreenData($user: String, $type: String!) {
  carouselData: getScreen(type: $type) {
    type
    contentCollections(limit: 100, activeOrder: {beginsWith: {active: 1}}) {
      items {
        id order
        contentCollection {
          id label type
          contentCollectionItems(limit: 100, activeOrder: {beginsWith: {active: 1}}) { items { ${HomeItemFields} } }
        }
      }
    }
  }
  favoriteShows: favoritesByUser(user: $user, status: {eq: "active"}) {
    items {
      id
      series {
        id
        episodes(limit: 3, sortDirection: DESC, filter: {episodeType: {eq: full}}) {
          items {
            explicit id duration durationPlus
            media { url { url } }
            mediaPlus { url { url } }
            ${Images} publishDate publishDatePlus releaseDate title
            ${OwnHistory} { items { id episodeID percentageCompleted } }
            season { id title }
            series { id childFriendly title }
          }
          nextToken
        }
      }
    }
    nextToken
  }
}`

export const getContinueListeningEpisodes = `
query GetContinueListeningCollectionData($limit: Int, $user: String) {
  getContinueListeningCollectionData(limit: $limit) {
    items {
      id duration durationPlus episodeNumber episodeType explicit mediaFeatureKeywords
      media { url { url } }
      mediaPlus { url { featureName url } }
      ${Images}
      ${OwnHistory} { items { id percentageCompleted } }
      publishDate publishDatePlus releaseDate
      season { id ${Images} seasonNumber title }
      series {
        id ${Images} childFriendly slug exclusive exclusiveSeasons exclusiveEarlyAccessEpisodes exclusiveBonusEpisodes
        genreKeywords order title ${Genres}
      }
      slug title
    }
  }
}`

export const fetchCarplayDynamicEpisodes = `
query FetchCarplayDynamicEpisodes($limit: Int, $user: String) {
  newEpisodes: getNewEpisodesFromMyShowsCollectionData(limit: 100) {
    items {
      id duration durationPlus episodeNumber episodeType episodeTypeString ${Images}
      publishDate publishDatePlus releaseDate seasonID seriesID title
      season { id seasonNumber }
      series { id ${Images} order }
    }
  }
  continueListening: getContinueListeningCollectionData(limit: $limit) {
    items {
      id duration durationPlus episodeNumber episodeType ${Images}
      ${OwnHistory} { items { id percentageCompleted } }
      publishDate publishDatePlus releaseDate
      season { id seasonNumber }
      series { id ${Images} order }
      slug title
    }
  }
}`

export const getDiscoveryScreen = `
query GetDiscoveryScreen($id: ID!, $limit: Int) {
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

// The double s belongs to the name of the field.
export const searchSeries = `
query SearchSeries($filter: SearchableSeriesFilterInput, $sort: SearchableSeriesSortInput, $limit: Int, $nextToken: String, $from: Int) {
  searchSeriess(filter: $filter, sort: $sort, limit: $limit, nextToken: $nextToken, from: $from) {
    items { id images { url width } title childFriendly }
    nextToken total
  }
}`
