import {error, errorText, warn} from '#/core/logger/logger'
import {graphqlClient} from '#/data/graphql/client'
import {createNewEpisodeAlert, updateNewEpisodeAlert} from '#/data/graphql/documents/mutations'
import {getUserIdSilently} from '#/data/session/currentUser'
import {runLatest} from '#/platform/async/runExclusive'
import {phone} from '#/platform/phone/phone'
import {type FavoriteStatus, getFavoriteId} from './favorites'

type AlertInput = {id: string; seriesID: string; status: FavoriteStatus; user: string; platform: 'ios' | 'android'}

/** The back end responds with 400 when a record to update does not exist yet. */
export const isMissingRecord = (failure: unknown): boolean => errorText(failure).includes('Status Code: 400')

async function createNewEpisodeAlertRequest(input: AlertInput) {
  try {
    await graphqlClient.mutate({mutation: createNewEpisodeAlert, variables: {input}})
  } catch (failure) {
    warn('createNewEpisodeAlertRequest', {error: errorText(failure)})
    throw failure
  }
}

async function updateNewEpisodeAlertRequest(input: AlertInput) {
  try {
    await graphqlClient.mutate({mutation: updateNewEpisodeAlert, variables: {input}})
  } catch (failure) {
    if (isMissingRecord(failure)) await createNewEpisodeAlertRequest(input)
    else warn('updateNewEpisodeAlertRequest', {error: errorText(failure)})
  }
}

/** The mutex for requests about one show's alert. */
export const alertMutexOf = (id: string) => `alert ${id}`

/** Turns push notifications for the show's new episodes on or off. Never rejects. */
export async function saveNewEpisodeAlert({seriesID, status}: {seriesID?: string | null; status: FavoriteStatus}): Promise<void> {
  const user = getUserIdSilently()
  if (!user || !seriesID) return
  const id = getFavoriteId({seriesID, user})
  const input = {id, seriesID, status, user, platform: phone.os}
  const save = async () => {
    if (getUserIdSilently() === user) await updateNewEpisodeAlertRequest(input)
  }
  await runLatest(alertMutexOf(id), save).catch(failure => error('saveNewEpisodeAlert', {error: errorText(failure)}))
}
