import {error, warn} from '#/core/logger/logger'
import type {Customer} from '#/data/content/records'
import {graphqlClient} from '#/data/graphql/client'
import {getEpisodePlaybackToken} from '#/data/graphql/documents/content'
import {createAccountDeletionRequest} from '#/data/graphql/documents/mutations'
import {getCustomer, onUpdateCustomer} from '#/data/graphql/documents/user'
import {phone} from '#/platform/phone/phone'
import {logged, withFallback} from './failures'

const NO_USER = 'No current user'

export const fetchCustomer = ({user}: {user?: string | null}): Promise<Customer> =>
  withFallback(
    'fetchCustomer',
    {},
    async () => {
      if (!user) throw new Error(NO_USER)
      const {data} = await graphqlClient.query<{getCustomer?: Customer | null}>({query: getCustomer, variables: {id: user}, fetchPolicy: 'network-only'})
      return data.getCustomer ?? {}
    },
    error,
  )

const MAX_PROPERTIES = 9

/** Serializes an error's own properties, message first. */
function formatErrorProps(failure: object): Record<string, string> {
  const entries: [string, string][] = []
  for (const name of Object.getOwnPropertyNames(failure)) {
    const value = textOf((failure as Record<string, unknown>)[name])
    if (name === 'message') entries.unshift([name, value])
    else if (entries.length < MAX_PROPERTIES) entries.push([name, value])
  }
  return Object.fromEntries(entries)
}

function textOf(value: unknown): string {
  try {
    return JSON.stringify(value) ?? String(value)
  } catch {
    // A circular value cannot be serialized.
    return String(value)
  }
}

type CustomerSubscription = {
  user: string
  /** Called once the server sends updates. */
  handleStart?(): void
  handleUpdate?(customer: Customer): void
  /** Called when the connection is lost or the server has closed it. To get further updates, subscribe again. */
  handleEnd?(): void
}

/** Calls `handleUpdate` for each change of the user's record. */
export const subscribeToCustomer = ({user, handleStart, handleUpdate = () => {}, handleEnd = () => {}}: CustomerSubscription): {unsubscribe(): void} =>
  graphqlClient.subscribe<{onUpdateCustomer?: Customer | null}>(
    {query: onUpdateCustomer, variables: {user}},
    {
      start: handleStart,
      next: ({data}) => handleUpdate(data.onUpdateCustomer ?? {}),
      error(failure) {
        warn('subscribeToCustomer', formatErrorProps(failure))
        handleEnd()
      },
    },
  )

export async function requestAccountDeletion({user}: {user?: string | null}): Promise<void> {
  if (!user) throw new Error(NO_USER)
  const request = graphqlClient
    .mutate<{createAccountDeletionRequest?: {id?: string | null} | null}>({
      mutation: createAccountDeletionRequest,
      variables: {input: {user, source: phone.os}},
    })
    .then(({data}) => {
      if (!data.createAccountDeletionRequest?.id) throw new Error('No deleted account id returned')
    })
  await logged('requestAccountDeletion', request)
}

/** The token for the podcast host's plus feeds. */
export const fetchAudioHostToken = (): Promise<string | false> =>
  withFallback(
    'fetchAudioHostToken',
    false,
    async () => {
      const {data} = await graphqlClient.query<{getEpisodePlaybackToken?: {token?: string | null} | null}>({
        query: getEpisodePlaybackToken,
        fetchPolicy: 'network-only',
      })
      if (data.getEpisodePlaybackToken?.token) return data.getEpisodePlaybackToken.token
      error('AudioHost Error: No token returned')
      return false
    },
    error,
  )
