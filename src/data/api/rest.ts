import {REGION_ENDPOINT, REST_API_KEY, REST_ENDPOINT, STATIC_CONFIG_ENDPOINT} from '#/core/env'
import {error} from '#/core/logger/logger'
import type {ContentCollection, ContentCollectionItem, Series} from '#/data/content/records'
import {getAccessJwtToken, getJwtToken} from '#/data/session/currentUser'
import {sendWithToken} from '#/data/session/sendWithToken'
import {fetchWithStallTimeout} from '#/platform/network/fetchWithStallTimeout'
import {phone} from '#/platform/phone/phone'
import {withFallback} from './failures'

const JSON_TYPE = 'application/json'

/** A row of a car screen. Unlike in GraphQL, its items are a plain array. */
export type CarCollection = {
  order?: number | null
  contentCollection?: (Omit<ContentCollection, 'contentCollectionItems'> & {contentCollectionItems?: ContentCollectionItem[] | null}) | null
}

/** Returns the JSON of the response whatever its status, because some callers read the error in it. */
const fetchJson = async <Body>(url: string, request: RequestInit): Promise<Body> => (await fetchWithStallTimeout(url, request)).json()

const fetchJsonWithToken = async <Body>(getToken: () => Promise<string>, url: string, request: RequestInit): Promise<Body> =>
  (await sendWithToken(getToken, token => fetchWithStallTimeout(url, {...request, headers: {...request.headers, Authorization: `Bearer ${token}`}}))).json()

async function getAccessToken(): Promise<string> {
  const accessToken = await getAccessJwtToken()
  if (!accessToken) throw new Error('No access token')
  return accessToken
}

const MAX_POPULAR = 30

export const fetchPopularSeries = () =>
  withFallback(
    'fetchOnboardingShows',
    null,
    async () => {
      const headers = {Accept: JSON_TYPE, 'Content-Type': JSON_TYPE, 'Cache-Control': 'no-cache'}
      const {items} = await fetchJson<{items: Series[]}>(`${REST_ENDPOINT}/popular/series`, {headers})
      return items.slice(0, MAX_POPULAR)
    },
    error,
  )

export const alexaAuthorization = (o: {clientID: string; redirectUri: string; alexaScope: string; alexaState: string}) =>
  withFallback(
    'alexaAuthorization',
    null,
    async () => {
      const fields = {client_id: o.clientID, redirect_uri: o.redirectUri, state: o.alexaState, scope: o.alexaScope}
      return fetchJsonWithToken<{authCode?: string} | null>(getJwtToken, `${REST_ENDPOINT}/oauth2/auth`, {
        method: 'POST',
        headers: {Accept: JSON_TYPE, 'Content-Type': 'application/x-www-form-urlencoded; charset=utf-8'},
        body: Object.entries(fields)
          .map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
          .join('&'),
      })
    },
    error,
  )

export const fetchCarplayUserScreen = ({screenType, isEntitled = false}: {screenType: string; isEntitled?: boolean}) =>
  withFallback(
    'fetchCarplayUserScreen',
    null,
    () =>
      fetchJson<{contentCollections?: CarCollection[]} | null>(`${REST_ENDPOINT}/userScreen/${screenType}?hasPlus=${isEntitled}`, {
        headers: {Accept: JSON_TYPE, 'x-api-key': REST_API_KEY},
      }),
    error,
  )

/** The user's statistics of the year. An error response has a `name` instead. */
export const fetchCustomerEOYStats = <Statistics>() =>
  withFallback(
    'fetchCustomerEOYStats',
    null,
    () => fetchJsonWithToken<Statistics>(getAccessToken, `${REST_ENDPOINT}/getEOYStats`, {headers: {Accept: JSON_TYPE, 'Cache-Control': 'no-cache'}}),
    error,
  )

export const saveCustomerTimezone = () =>
  withFallback(
    'saveCustomerTimezone',
    null,
    () =>
      fetchJsonWithToken<unknown>(getAccessToken, `${REST_ENDPOINT}/saveCustomerTimezone`, {
        method: 'POST',
        headers: {Accept: JSON_TYPE, 'Content-Type': JSON_TYPE},
        body: JSON.stringify({timezone: phone.timeZone}),
      }),
    error,
  )

export const fetchRemoteConfig = () =>
  withFallback(
    'fetchRemoteConfig error',
    null,
    () => fetchJson<{settings?: unknown} | null>(STATIC_CONFIG_ENDPOINT, {headers: {'Cache-Control': 'no-cache'}}),
    error,
  )

export const fetchGeoRegionInfo = () =>
  withFallback(
    'fetchGeoRegionInfo error',
    {},
    () =>
      fetchJson<{enabledModes?: string[]; browsingRegion?: string}>(`${REGION_ENDPOINT}/configs/region-configs.json`, {
        headers: {'Cache-Control': 'no-cache'},
      }),
    error,
  )
