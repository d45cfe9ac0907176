const MAX_LENGTH = 1024
const MAX_DEPTH = 6

// Page tokens are noise, and identity tokens must never reach the monitoring service.
const TRIMMED_VARIABLES = ['nextToken', 'federatedIdToken', 'token']
const SECRET_MEMBERS = ['federatedIdToken', 'token']

const LONE_SURROGATES = /[\uD800-\uDBFF](?![\uDC00-\uDFFF])|(?<![\uD800-\uDBFF])[\uDC00-\uDFFF]/g
const encode = (value: unknown) => encodeURIComponent(String(value).replace(LONE_SURROGATES, '\uFFFD'))

const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null

function objectText(object: object, level = 0): string {
  if (level >= MAX_DEPTH) return 'nested-too-deep'
  const entries = Object.entries(object).map(([key, value]) => {
    if (SECRET_MEMBERS.includes(key)) return `${key}:trimmed`
    return `${key}:${isObject(value) ? objectText(value, level + 1) : encode(value)}`
  })
  return `[${entries.join(',')}]`
}

/** Describes a GraphQL request for the monitoring service's network log: the operation and its variables, last one first. */
export function stringifyGraphQLRequestForEmbrace(operationName: string, variables: Record<string, unknown> = {}): string {
  const remaining = Object.entries(variables)
  let text = `/operation:${operationName}_variables:[`
  while (text.length < MAX_LENGTH) {
    const variable = remaining.pop()
    if (!variable) break
    const [name, value] = variable
    if (TRIMMED_VARIABLES.includes(name)) text += `${name}:trimmed`
    else text += `${name}:${isObject(value) ? objectText(value) : encode(value)}`
    if (text.length < MAX_LENGTH && remaining.length > 0) text += ','
  }
  return `${text}]`.slice(0, MAX_LENGTH)
}
