/*
 * Sets up the Apollo client and offers it through functions that take documents as text. An
 * operation passes the resend link, the answer check and the headers, and then goes out over a
 * websocket if it is a subscription or over HTTP if not. The functions share one cache and one map
 * of parsed documents.
 */
import {InMemoryCache} from '@apollo/client/cache'
import {ApolloClient} from '@apollo/client/core'
import {ApolloLink} from '@apollo/client/link'
import {SetContextLink} from '@apollo/client/link/context'
import {BaseHttpLink} from '@apollo/client/link/http'
import {type DocumentNode, OperationTypeNode, parse} from 'graphql'
import {AUTOMATION_HEADER, backendConfig} from '#/core/env'
import {stringifyGraphQLRequestForEmbrace} from '#/core/logger/requestText'
import {inTime} from '#/core/timeout'
import {getJwtToken} from '#/data/session/currentUser'
import {patientFetch} from '#/platform/network/patientFetch'
import {typePolicies} from './cachePolicies'
import {checkedAnswer, checkedData} from './checkedAnswer'
import type {LiveOptions, Mutation, Observer, Query, Subscription} from './client'
import {type LiveQuery, type LiveQueryHandlers, liveQuery} from './liveQuery'
import {realtimeLink} from './realtimeLink'
import {resendLink} from './resendLink'

const endpoint = backendConfig.aws_appsync_graphqlEndpoint

/**
 * Has to stay ahead of both transports: HTTP sends these headers, and `realtimeLink` reads
 * `authorization` from the context. Headers already in the context are kept unless they have the
 * same name. If the token can't be had, the operation fails before anything is sent.
 */
const headers = new SetContextLink(async (context, {operationName, variables}) => {
  const authorization = await inTime(getJwtToken()) // asked for each time: the user pool renews it
  // The link that sends only hears of an end that is still to come.
  if (context.fetchOptions?.signal?.aborted) throw new Error('The request was given up')
  return {
    headers: {
      ...context.headers,
      // Names the operation in the monitoring service's network records.
      'x-emb-path': stringifyGraphQLRequestForEmbrace(operationName ?? '', variables),
      ...(AUTOMATION_HEADER !== 'none' && {'brimola-user-agent': AUTOMATION_HEADER}),
      authorization,
    },
  }
})

const isSubscription = ({operationType}: ApolloLink.Operation) => operationType === OperationTypeNode.SUBSCRIPTION

/**
 * The order of the links matters. Whatever the first link forwards again passes through `headers`
 * again, and so gets a newly requested token.
 */
const client = new ApolloClient({
  cache: new InMemoryCache({typePolicies}),
  link: ApolloLink.from([
    resendLink,
    checkedAnswer,
    headers,
    ApolloLink.split(isSubscription, realtimeLink(endpoint), new BaseHttpLink({uri: endpoint, fetch: patientFetch})),
  ]),
  queryDeduplication: false, // the first link shares answers
})

/**
 * Keyed by the whole text and never emptied. Pass changing values as variables: built into the
 * text, each would add another entry.
 */
const parsed = new Map<string, DocumentNode>()
function documentNode(text: string): DocumentNode {
  const known = parsed.get(text)
  if (known) return known
  const node = parse(text, {noLocation: true})
  parsed.set(text, node)
  return node
}

export async function query<Data>(o: Query): Promise<{data: Data}> {
  const {data} = await client.query({...o, query: documentNode(o.query)})
  return {data: data as Data}
}

/**
 * The signal goes into `fetchOptions`, where the `headers` link looks for an abort that came while
 * it waited for the token.
 */
export async function mutate<Data>({signal, ...o}: Mutation): Promise<{data: Data}> {
  const {data} = await client.mutate({...o, mutation: documentNode(o.mutation), context: {fetchOptions: {signal}}})
  return {data: data as Data}
}

export const subscribe = <Data>({query: text, variables}: Subscription, {next, error: fail}: Observer<Data>) =>
  client.subscribe({query: documentNode(text), variables}).subscribe({
    // The library hands a failure on as a result.
    next: ({data, error}) => (error ? fail(error) : next({data: data as Data})),
    error: fail,
    // A subscription is meant to stay open, so even an orderly end counts as a failure and the
    // caller has only one path to handle.
    complete: () => fail(new Error('The server has ended the live updates')),
  })

export const watch = <Data>({query: text, ...o}: LiveOptions, handlers: () => LiveQueryHandlers<Data>): LiveQuery<Data> =>
  liveQuery(client.watchQuery<Data>({...o, query: documentNode(text)}), handlers)

/**
 * The braces turn a bare selection into a document that can be parsed: `id title` becomes `{id
 * title}`.
 */
export const check = <Data>(fields: string, answer: unknown) => checkedData(documentNode(`{${fields}}`), answer) as Data

export const extract = () => client.extract()
/**
 * Empties the cache without fetching again, whereas `resetStore` also refetches the active
 * queries.
 */
export const clearStore = async () => void (await client.clearStore())
export const resetStore = async () => void (await client.resetStore())
