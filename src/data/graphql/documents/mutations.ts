/*
 * Holds mutation documents as plain strings; nothing is parsed or sent here. The values a caller
 * supplies go in as GraphQL variables, while `${...}` only splices in fixed field selections.
 * Where a create and an update share a selection, both answers have the same shape and can be
 * handled alike.
 */
import {AccountSettingFields, FavoriteFields} from './shapes'

/**
 * `getFederatedIdentitiesByUser` spells out the same seven fields by hand, so a field added here
 * has to be added there too.
 */
const FederatedIdentityFields = 'createdAt externalID id provider updatedAt usedForSignUp user'
const NewEpisodeAlertFields = 'id seriesID status createdAt updatedAt'

/**
 * The answer selects only the id and the percentage of each history, so it brings no new
 * `updatedAt` for what `OwnProgress` reads.
 */
export const setListeningHistories = `
mutation SetListeningHistories($input: SetListeningHistoriesInput!) {
  setListeningHistories(input: $input) { items { id percentageCompleted } nextToken }
}`

export const createAccountDeletionRequest = `
mutation CreateAccountDeletionRequest($input: CreateAccountDeletionRequestInput!) {
  createAccountDeletionRequest(input: $input) { id }
}`

/**
 * `status` tells the outcome: an identity can also be reported as already linked, here or to
 * another account, so an answer without an error is no proof of a new link.
 */
export const linkFederatedIdentity = `
mutation LinkFederatedIdentity($provider: IdentityProvider!, $federatedIdToken: String!) {
  linkFederatedIdentity(provider: $provider, federatedIdToken: $federatedIdToken) {
    federatedIdentity { ${FederatedIdentityFields} }
    status
  }
}`

export const deleteFederatedIdentity = `
mutation DeleteFederatedIdentity($input: DeleteFederatedIdentityInput!) {
  deleteFederatedIdentity(input: $input) { ${FederatedIdentityFields} }
}`

export const createFavorite = `
mutation CreateFavorite($input: CreateFavoriteInput!, $condition: ModelFavoriteConditionInput) {
  createFavorite(input: $input, condition: $condition) { ${FavoriteFields} }
}`

export const updateFavorite = `
mutation UpdateFavorite($input: UpdateFavoriteInput!, $condition: ModelFavoriteConditionInput) {
  updateFavorite(input: $input, condition: $condition) { ${FavoriteFields} }
}`

export const createNewEpisodeAlert = `
mutation CreateNewEpisodeAlert($input: CreateNewEpisodeAlertInput!, $condition: ModelNewEpisodeAlertConditionInput) {
  createNewEpisodeAlert(input: $input, condition: $condition) { ${NewEpisodeAlertFields} }
}`

export const updateNewEpisodeAlert = `
mutation UpdateNewEpisodeAlert($input: UpdateNewEpisodeAlertInput!, $condition: ModelNewEpisodeAlertConditionInput) {
  updateNewEpisodeAlert(input: $input, condition: $condition) { ${NewEpisodeAlertFields} }
}`

/**
 * Selects the same group as `getAccountSetting`, so the answer holds the whole setting and not
 * just the changed part.
 */
export const updateAccountSetting = `
mutation UpdateAccountSetting($input: UpdateAccountSettingInput!, $condition: ModelAccountSettingConditionInput) {
  updateAccountSetting(input: $input, condition: $condition) { ${AccountSettingFields} }
}`
