// Enumerations of the GraphQL API. Every value is the text of its name, as records and variables carry it.
const enumeration = <Name extends string>(...names: Name[]) => Object.fromEntries(names.map(name => [name, name])) as {readonly [Member in Name]: Member}

export const LinkFederatedIdentityResponseStatus = enumeration('LINKED', 'ALREADY_LINKED', 'ALREADY_LINKED_TO_OTHER')
export const FederatedTokenSignInStatus = enumeration('NEW_USER', 'EXISTING_USER', 'EMAIL_ALREADY_EXISTS')
