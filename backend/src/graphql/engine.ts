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
type Answer = {data: Record<string, unknown>} | {data: null; errors: ReturnType<typeof describe>[]}

export const schema = buildSchema(readFileSync(new URL('../../schema.graphql', import.meta.url), 'utf8'))
for (const resolvers of [catalogueResolvers, screenResolvers, userResolvers, identityResolvers]) attach(schema, resolvers)

/** Each field of each record counts. The application's largest document needs 5000. */
const MOST_FIELDS = 100_000

type Resolver = GraphQLFieldResolver<unknown, Context>

/** A few nested lists can ask for millions of records. Past the limit every field is null, so execution ends, and `run` returns an error. */
function counted(resolve: Resolver): Resolver {
  return (source, args, context, info) => (context.fields !== undefined && ++context.fields > MOST_FIELDS ? null : resolve(source, args, context, info))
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

/** The application sends the same few documents over and over. */
const KEPT_DOCUMENTS = 200
const documents = new Map<string, DocumentNode>()

function read(text: string): DocumentNode {
  const known = documents.get(text)
  if (known) return known
  const document = parse(text, {maxTokens: 10_000})
  const errors = validate(schema, document)
  if (errors.length) throw errors
  if (documents.size >= KEPT_DOCUMENTS) documents.clear()
  documents.set(text, document)
  return document
}

/** Any error fails the whole operation. A subscription, and nothing else, is run with the update that it tells. */
export async function run({query, operationName, variables}: Request, caller: Caller, update?: object): Promise<Answer> {
  try {
    const document = read(query)
    const operation = getOperationAST(document, operationName)
    if (!operation) throw new GraphQLError('The operation to run is not clear.')
    if ((operation.operation === 'subscription') !== Boolean(update)) throw new GraphQLError(`A ${operation.operation} cannot be sent this way.`)
    const {coerced, errors} = getVariableValues(schema, operation.variableDefinitions ?? [], variables ?? {})
    if (!coerced) throw errors
    assertPermitted(schema, document, coerced, caller)
    const contextValue: Context = {user: caller.kind === 'user' ? caller.user : null, fields: 0}
    const fieldResolver = counted(defaultFieldResolver)
    const result = await execute({schema, document, operationName, variableValues: variables, contextValue, rootValue: update, fieldResolver})
    if (Number(contextValue.fields) > MOST_FIELDS) throw new GraphQLError('Resolver invocation limit reached.')
    return whole(result)
  } catch (failure) {
    return {data: null, errors: (Array.isArray(failure) ? failure : [failure]).map(describe)}
  }
}

function whole({data, errors}: ExecutionResult): Answer {
  return errors?.length || !data ? {data: null, errors: (errors ?? []).map(describe)} : {data}
}

/** As the hosted service writes it. */
function describe(failure: Error | GraphQLError) {
  const cause = 'originalError' in failure ? failure.originalError : failure
  if (cause && !(cause instanceof GraphQLError)) console.error(cause) // a fault of ours, not of the caller
  const {message, path = null, locations = [], extensions} = failure as Partial<GraphQLError>
  const errorType = (extensions?.errorType as string | undefined) ?? null
  return {path, data: null, errorType, errorInfo: null, locations: locations.map(place => ({...place, sourceName: null})), message}
}
