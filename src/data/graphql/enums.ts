// Enums of the GraphQL API. Each value is the same string as its name.
const enumeration = <Name extends string>(...names: Name[]) => Object.fromEntries(names.map(name => [name, name])) as {readonly [Member in Name]: Member}

export const LinkFederatedIdentityResponseStatus = enumeration('LINKED', 'ALREADY_LINKED', 'ALREADY_LINKED_TO_OTHER')
export const FederatedTokenSignInStatus = enumeration('NEW_USER', 'EXISTING_USER', 'EMAIL_ALREADY_EXISTS')
