/*
 * Posts one query with guest headers and unwraps the answer, bypassing the Apollo client and its
 * links.
 */
import {GRAPHQL_ENDPOINT} from '#/core/env'
import {fetchWithStallTimeout} from '#/platform/network/fetchWithStallTimeout'
import {userPool} from '#/platform/userPool/userPool'
import {readData} from './request'

/** Sends a GraphQL query before sign-in, with guest credentials. Uses no cache. */
export async function guestQuery<Data>({query, variables}: {query: string; variables: Record<string, unknown>}): Promise<{data: Data}> {
  const address = GRAPHQL_ENDPOINT
  // The headers are made for exactly this address and text, so send the same string and don't
  // serialize again.
  const body = JSON.stringify({query, variables})
  const response = await fetchWithStallTimeout(address, {method: 'POST', headers: await userPool.guestHeaders(address, body), body})
  return {data: (await readData(response)) as Data}
}
