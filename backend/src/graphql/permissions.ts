import {type DocumentNode, GraphQLError, type GraphQLSchema, TypeInfo, valueFromASTUntyped, visit, visitWithTypeInfo} from 'graphql'

export type Caller = {kind: 'user'; user: string} | {kind: 'guest'}

const GUEST_FIELDS = new Set(['lookupUser', 'federatedTokenSignIn'])
/** Queries whose `id` starts with a user id. In mutations every `id` does. */
const OWN_ID_QUERIES = new Set(['getCustomer', 'getAccountSetting', 'getFavorite'])

/**
 * Authorizes the whole operation before any of it runs. Guests may use only the guest fields, users only the others, and every user id in the
 * arguments must be the caller's.
 */
export function assertPermitted(schema: GraphQLSchema, document: DocumentNode, variables: Record<string, unknown>, caller: Caller): void {
  const types = new TypeInfo(schema)
  const roots = new Set([schema.getQueryType(), schema.getMutationType(), schema.getSubscriptionType()])
  visit(
    document,
    visitWithTypeInfo(types, {
      Field(node) {
        const parent = types.getParentType()
        const field = node.name.value
        if (field === '__typename') return
        const isRoot = roots.has(parent as never)
        const hasUserIds = parent === schema.getMutationType() || OWN_ID_QUERIES.has(field)
        const args = Object.fromEntries((node.arguments ?? []).map(({name, value}) => [name.value, valueFromASTUntyped(value, variables)]))
        const permitted =
          caller.kind === 'guest' ? !isRoot || GUEST_FIELDS.has(field) : !(isRoot && GUEST_FIELDS.has(field)) && refersOnlyTo(caller.user, args, hasUserIds)
        if (permitted) return
        throw new GraphQLError(`Not Authorized to access ${field} on type ${parent?.name}`, {nodes: node, extensions: {errorType: 'Unauthorized'}})
      },
    }),
  )
}

/**
 * Whether an argument refers to no other user. A `user` must be the caller's id, also inside a condition. An `id` of a user's record must be
 * that id or start with it and a hyphen. Missing values mean the caller.
 */
function refersOnlyTo(user: string, value: unknown, hasUserIds: boolean, key = ''): boolean {
  if (value == null) return true
  if (Array.isArray(value)) return value.every(entry => refersOnlyTo(user, entry, hasUserIds, key))
  if (typeof value === 'object') return Object.entries(value).every(([name, entry]) => refersOnlyTo(user, entry, hasUserIds, key === 'user' ? key : name))
  if (key === 'user') return value === user
  return !(key === 'id' && hasUserIds) || value === user || String(value).startsWith(`${user}-`)
}
