/*
 * Holds the documents about one user: followed shows, customer record, settings, sign-in and
 * linked identities. Three of the queries for followed shows are put together from the same
 * variable list and the same root field, and differ only in what they select for each show. Apart
 * from one subscription, all are queries.
 */
import {AccountSettingFields, FavoriteFields, NewestEpisodeFields, OwnProgress} from './shapes'

/**
 * Must declare exactly the variables that `favoritesOfUser` uses, because GraphQL rejects a
 * document with an undeclared variable and also one with an unused variable. Change both strings
 * together.
 */
const favoriteVariables = `
  $user: String, $status: ModelStringKeyConditionInput, $sortDirection: ModelSortDirection,
  $filter: ModelFavoriteFilterInput, $limit: Int, $nextToken: String`
const favoritesOfUser = 'favoritesByUser(user: $user, status: $status, sortDirection: $sortDirection, filter: $filter, limit: $limit, nextToken: $nextToken)'

export const userFavoritesMyShows = `
query FavoritesByUser(${favoriteVariables}) {
  ${favoritesOfUser} {
    items { ${FavoriteFields} }
    nextToken
  }
}`

export const getFavorite = `
query GetFavorite($id: ID!) {
  getFavorite(id: $id) { ${FavoriteFields} }
}`

/**
 * The light variant: it fetches just the id and title of each show, for callers that need no
 * images or counts.
 */
export const favoritesByUserShowTitles = `
query FavoritesByUserShowTitles(${favoriteVariables}) {
  ${favoritesOfUser} {
    items { id status series { id title } }
    nextToken
  }
}`

/**
 * `NewestEpisodeFields` needs `$user` for the listening progress, and gets it from
 * `favoriteVariables`. It asks for one episode per show.
 */
export const favoritesWithNewEpisodes = `
query FavoritesWithNewEpisodes(${favoriteVariables}) {
  ${favoritesOfUser} {
    items {
      id seriesID status user
      series {
        id
        ${NewestEpisodeFields}
      }
    }
    nextToken
  }
}`

/**
 * Here `$status` is a plain string that the document wraps in `eq`, whereas the queries built from
 * `favoriteVariables` take the whole condition, such as `{eq: "active"}`. `$limit` applies to the
 * releases of each show and not to the shows: a limit of 1 with 30 shows can give 30 releases.
 * `$date` is inclusive, because `ge` also matches an equal value.
 */
export const newReleaseQuery = `
query NewReleaseQuery($status: String, $user: String, $date: String, $sort: ModelSortDirection, $type: EpisodeReleaseType, $limit: Int) {
  favoritesByUser(status: {eq: $status}, user: $user) {
    items {
      id
      series {
        episodeReleases(releaseDate: {ge: $date}, sortDirection: $sort, filter: {type: {eq: $type}}, limit: $limit) {
          items {
            episode {
              id episodeType releaseDate
              ${OwnProgress}
            }
          }
        }
        id
      }
    }
  }
}`

/**
 * Pages by number instead of by token, and the answer reports `total_pages` so that the caller
 * knows how far to go. The 20s are fixed in the text and can't be set by variables.
 */
export const getUserFavoriteSeries = `
query GetUserFavoriteSeries($carplayLimit: Int, $carplayPage: Int) {
  getUserFavoriteSeries(episodeLimit: 20, seasonLimit: 20, episodeType: "full", limit: $carplayLimit, page: $carplayPage) {
    items { id title episodeCount episodeCountFull image { url width } order seasonCount }
    page page_size total_pages
  }
}`

export const getCustomer = `
query GetCustomer($id: ID!) {
  getCustomer(id: $id) { id user entitlement referringShow signUpProvider thirdPartyEmailConfirmed createdAt updatedAt }
}`

/**
 * Also selects `passwordResetAt`, which `getCustomer` doesn't, so code that needs this field has
 * to take it from the update.
 */
export const onUpdateCustomer = `
subscription OnUpdateCustomer($user: String) {
  onUpdateCustomer(user: $user) {
    id user entitlement referringShow signUpProvider thirdPartyEmailConfirmed passwordResetAt createdAt updatedAt
  }
}`

export const getAccountSetting = `
query GetAccountSetting($id: ID!) {
  getAccountSetting(id: $id) { ${AccountSettingFields} }
}`

// Returns a JSON string. Sent before sign-in, as is the next one.
export const lookupUser = `
query LookUpUser($email: String) {
  lookupUser(email: $email)
}`

// Creates accounts although it is a query, so it must never be retried, cached or shared.
export const federatedTokenSignIn = `
query FederatedTokenSignIn(
  $provider: IdentityProvider!, $token: String!, $fullName: String, $delayAccountCreation: Boolean, $confirmedEmail: String
) {
  federatedTokenSignIn(
    provider: $provider, token: $token, fullName: $fullName, delayAccountCreation: $delayAccountCreation, confirmedEmail: $confirmedEmail
  ) { code status user email existingProviders }
}`

export const getFederatedIdentitiesByUser = `
query GetFederatedIdentitiesByUser($user: ID) {
  getFederatedIdentitiesByUser(user: $user) {
    items { id createdAt externalID provider updatedAt usedForSignUp user }
  }
}`
