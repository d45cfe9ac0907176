import {InMemoryCache} from '@apollo/client/cache'
import {ApolloClient} from '@apollo/client/core'
import {SetContextLink} from '@apollo/client/link/context'
import {BaseHttpLink} from '@apollo/client/link/http'
import {type DocumentNode, OperationTypeNode, parse} from 'graphql'
import {map, type Observable} from 'rxjs'
import {getJwtToken} from '#/accounts/session/currentUser'
import {AUTOMATION_HEADER, backendConfig} from '#/core/env'
import {stringifyGraphQLRequestForEmbrace} from '#/core/logger/requestText'
import {typePolicies} from './cachePolicies'
import {realtimeLink} from './realtimeLink'

export type Variables = Record<string, unknown>
export type FetchPolicy = 'cache-first' | 'network-only' | 'no-cache'

const endpoint = backendConfig.aws_appsync_graphqlEndpoint

const headers = new SetContextLink(async (context, {operationName, variables}) => ({
  headers: {
    ...context.headers,
    // Names the operation in the monitoring service's network records.
    'x-emb-path': stringifyGraphQLRequestForEmbrace(operationName ?? '', variables),
    ...(AUTOMATION_HEADER !== 'none' && {'brimola-user-agent': AUTOMATION_HEADER}),
    // Asked for each time: the user pool renews it.
    authorization: await getJwtToken(),
  },
}))

export const client = new ApolloClient({
  cache: new InMemoryCache({typePolicies}),
  link: headers.split(({operationType}) => operationType === OperationTypeNode.SUBSCRIPTION, realtimeLink(endpoint), new BaseHttpLink({uri: endpoint})),
})

const parsed = new Map<string, DocumentNode>()
function documentNode(text: string): DocumentNode {
  const known = parsed.get(text)
  if (known) return known
  const node = parse(text, {noLocation: true})
  parsed.set(text, node)
  return node
}

/**
 * The listener's way to the GraphQL API. Documents are texts. A refused or failed operation rejects with the server's messages.
 * What a query gives is shared with all other readers of the store: copy a list before sorting it.
 */
export const graphqlClient = {
  /** "cache-first" unless told otherwise. */
  async query<Data>(o: {query: string; variables?: Variables; fetchPolicy?: FetchPolicy}): Promise<{data: Data}> {
    const {data} = await client.query({...o, query: documentNode(o.query)})
    return {data: data as Data}
  },
  async mutate<Data>(o: {mutation: string; variables?: Variables; fetchPolicy?: 'no-cache'}): Promise<{data: Data}> {
    const {data} = await client.mutate({...o, mutation: documentNode(o.mutation)})
    return {data: data as Data}
  },
  subscribe<Data>({query, variables}: {query: string; variables?: Variables}): Observable<{data?: Data}> {
    return client.subscribe({query: documentNode(query), variables}).pipe(
      // The library hands a failure on as a result.
      map(({data, error}) => {
        if (error) throw error
        return {data: data as Data}
      }),
    )
  },
  watch: <Data>({query, ...o}: {query: string; variables?: Variables; fetchPolicy?: FetchPolicy | 'cache-and-network'}) =>
    client.watchQuery<Data>({...o, query: documentNode(query)}),
  /** The whole store. */
  extract: () => client.extract(),
  /** Empties the store and asks again for what the screens show. */
  resetStore: async () => void (await client.resetStore()),
  /** Empties the store and drops the answers under way, so that nothing reaches the next listener. */
  clearStore: async () => void (await client.clearStore()),
}
