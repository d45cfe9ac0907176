/*
 * Builds the queries behind two lists of cards by splicing the shared card selections into larger
 * documents. The card groups bring their own need for `$user`, so a document using them must
 * declare it.
 */
import {CuratedMixCardFields, EpisodeCardFields, Images, NewestEpisodeFields, SeasonCardFields, SeriesCardFields} from './shapes'

/**
 * One item can refer to a mix, an episode, a season or a series, and each gets the fields of its
 * own card. The second `series` selection merges with the one inside the episode and season
 * groups.
 */
const HomeItemFields = `
  id marketingTag header exclusiveSeason
  action { actionType destination metadata }
  order tab ctaLabel ${Images}
  curatedMix { ${CuratedMixCardFields} }
  episode { ${EpisodeCardFields} series { videoTrailers { url } } }
  season { ${SeasonCardFields} series { videoTrailers { url } } }
  series { ${SeriesCardFields} seasons(limit: 10000) { items { id } } videoTrailers { url } }`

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
        ${NewestEpisodeFields}
      }
    }
    nextToken
  }
}`

/**
 * `$user` isn't an argument of the root field: only `OwnProgress`, inside `EpisodeCardFields`,
 * uses it. Without the declaration the document would be invalid.
 */
export const getContinueListeningEpisodes = `
query GetContinueListeningCollectionData($limit: Int, $user: String) {
  getContinueListeningCollectionData(limit: $limit) {
    items {
      ${EpisodeCardFields} slug
      season { ${Images} }
      series { slug exclusive exclusiveSeasons exclusiveEarlyAccessEpisodes exclusiveBonusEpisodes }
    }
  }
}`
