import {GRAPHQL_ENDPOINT} from '#/core/env'
import {fetchWithStallTimeout} from '#/platform/network/fetchWithStallTimeout'
import {userPool} from '#/platform/userPool/userPool'
import {answerIn} from './request'

/** The way to the GraphQL API for what has to work before anybody is signed in. It shares nothing with `graphqlClient`. */
export async function guestQuery<Data>({query, variables}: {query: string; variables: Record<string, unknown>}): Promise<{data: Data}> {
  const address = GRAPHQL_ENDPOINT
  const body = JSON.stringify({query, variables})
  const response = await fetchWithStallTimeout(address, {method: 'POST', headers: await userPool.guestHeaders(address, body), body})
  return {data: (await answerIn(response)) as Data}
}
