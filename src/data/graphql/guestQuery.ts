import {backendConfig} from '#/core/env'
import {patientFetch} from '#/platform/network/patientFetch'
import {userPool} from '#/platform/userPool/userPool'
import {answerIn} from './request'

/** The way to the GraphQL API for what has to work before anybody is signed in. It shares nothing with `graphqlClient`. */
export async function guestQuery<Data>({query, variables}: {query: string; variables: Record<string, unknown>}): Promise<{data: Data}> {
  const address = backendConfig.aws_appsync_graphqlEndpoint
  const body = JSON.stringify({query, variables})
  const response = await patientFetch(address, {method: 'POST', headers: await userPool.guestHeaders(address, body), body})
  return {data: (await answerIn(response)) as Data}
}
