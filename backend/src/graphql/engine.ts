import {readFileSync} from 'node:fs'
import {
  buildSchema,
  type DocumentNode,
  defaultFieldResolver,
  type ExecutionResult,
  execute,
  GraphQLError,
  type GraphQLFieldResolver,
  type GraphQLSchema,
  getOperationAST,
  getVariableValues,
  isObjectType,
  parse,
  validate,
} from 'graphql'
import {catalogueResolvers} from './catalogue.ts'
import type {Context, Resolvers} from './context.ts'
import {identityResolvers} from './identity.ts'
import {assertPermitted, type Caller} from './permissions.ts'
import {screenResolvers} from './screens.ts'
import {userResolvers} from './user.ts'

export type Request = {query: string; operationName?: string | null; variables?: Record<string, unknown> | null}
type GraphQLResponse = {data: Record<string, unknown>} | {data: null; errors: ReturnType<typeof describe>[]}

export const schema = buildSchema(readFileSync(new URL('../../schema.graphql', import.meta.url), 'utf8'))
for (const resolvers of [catalogueResolvers, screenResolvers, userResolvers, identityResolvers]) attach(schema, resolvers)

/** Counts each field of each record. The application's largest query resolves 5000. */
const MAX_FIELDS = 100_000

type Resolver = GraphQLFieldResolver<unknown, Context>

/**
 * Limits the cost of a query, since a few nested lists can request millions of records. Beyond the limit every field resolves to null, which
 * ends the execution, and `run` returns an error.
 */
function counted(resolve: Resolver): Resolver {
  return (source, args, context, info) => (context.fields !== undefined && ++context.fields > MAX_FIELDS ? null : resolve(source, args, context, info))
}

export function attach(target: GraphQLSchema, resolvers: Resolvers): void {
  for (const [typeName, fields] of Object.entries(resolvers)) {
    const type = target.getType(typeName)
    for (const [name, resolve] of Object.entries(fields)) {
      const field = isObjectType(type) ? type.getFields()[name] : undefined
      if (!field) throw new Error(`The schema has no field ${typeName}.${name}.`)
      field.resolve = counted(resolve as unknown as Resolver)
    }
  }
}

/** Caches parsed documents, since the application sends the same few all the time. */
const MAX_DOCUMENTS = 200
const documents = new Map<string, DocumentNode>()

function parseDocument(text: string): DocumentNode {
  const cached = documents.get(text)
  if (cached) return cached
  const document = parse(text, {maxTokens: 10_000})
  const errors = validate(schema, document)
  if (errors.length) throw errors
  if (documents.size >= MAX_DOCUMENTS) documents.clear()
  documents.set(text, document)
  return document
}

/** Any error fails the whole operation. `update` is the root value of a subscription; queries and mutations have none. */
export async function run({query, operationName, variables}: Request, caller: Caller, update?: object): Promise<GraphQLResponse> {
  try {
    const document = parseDocument(query)
    const operation = getOperationAST(document, operationName)
    if (!operation) throw new GraphQLError('The operation to run is not clear.')
    if ((operation.operation === 'subscription') !== Boolean(update)) throw new GraphQLError(`A ${operation.operation} cannot be sent this way.`)
    const {coerced, errors} = getVariableValues(schema, operation.variableDefinitions ?? [], variables ?? {})
    if (!coerced) throw errors
    assertPermitted(schema, document, coerced, caller)
    const contextValue: Context = {user: caller.kind === 'user' ? caller.user : null, fields: 0}
    const fieldResolver = counted(defaultFieldResolver)
    const result = await execute({schema, document, operationName, variableValues: variables, contextValue, rootValue: update, fieldResolver})
    if (Number(contextValue.fields) > MAX_FIELDS) throw new GraphQLError('Resolver invocation limit reached.')
    return toResponse(result)
  } catch (failure) {
    return {data: null, errors: (Array.isArray(failure) ? failure : [failure]).map(describe)}
  }
}

function toResponse({data, errors}: ExecutionResult): GraphQLResponse {
  return errors?.length || !data ? {data: null, errors: (errors ?? []).map(describe)} : {data}
}

/** Formats an error like the hosted service. */
function describe(failure: Error | GraphQLError) {
  const cause = 'originalError' in failure ? failure.originalError : failure
  if (cause && !(cause instanceof GraphQLError)) console.error(cause) // a bug in the server, not a bad request
  const {message, path = null, locations = [], extensions} = failure as Partial<GraphQLError>
  const errorType = (extensions?.errorType as string | undefined) ?? null
  return {path, data: null, errorType, errorInfo: null, locations: locations.map(place => ({...place, sourceName: null})), message}
}
