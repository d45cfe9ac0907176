import {type DocumentNode, GraphQLError, type GraphQLSchema, TypeInfo, valueFromASTUntyped, visit, visitWithTypeInfo} from 'graphql'

export type Caller = {kind: 'user'; user: string} | {kind: 'guest'}

const GUEST_FIELDS = new Set(['lookupUser', 'federatedTokenSignIn'])
/** Queries whose `id` begins with a listener. In the inputs of mutations every `id` does. */
const OWN_ID_QUERIES = new Set(['getCustomer', 'getAccountSetting', 'getFavorite'])

/**
 * Looks through the whole operation before any of it runs: a guest asks for the guest fields only, a listener for everything else, and
 * whatever names a listener names the one who is calling.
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
        const idsAreOwn = parent === schema.getMutationType() || OWN_ID_QUERIES.has(field)
        const given = Object.fromEntries((node.arguments ?? []).map(({name, value}) => [name.value, valueFromASTUntyped(value, variables)]))
        const permitted =
          caller.kind === 'guest' ? !isRoot || GUEST_FIELDS.has(field) : !(isRoot && GUEST_FIELDS.has(field)) && namesOnly(caller.user, given, idsAreOwn)
        if (permitted) return
        throw new GraphQLError(`Not Authorized to access ${field} on type ${parent?.name}`, {nodes: node, extensions: {errorType: 'Unauthorized'}})
      },
    }),
  )
}

/** A `user`, plain or inside a condition, is the listener's id; an own `id` is that or begins with it and a hyphen. An absent value means the caller. */
function namesOnly(user: string, value: unknown, idsAreOwn: boolean, key = ''): boolean {
  if (value == null) return true
  if (Array.isArray(value)) return value.every(entry => namesOnly(user, entry, idsAreOwn, key))
  if (typeof value === 'object') return Object.entries(value).every(([name, entry]) => namesOnly(user, entry, idsAreOwn, key === 'user' ? key : name))
  if (key === 'user') return value === user
  return !(key === 'id' && idsAreOwn) || value === user || String(value).startsWith(`${user}-`)
}
