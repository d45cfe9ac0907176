/** Looks up a key from a request in an object, ignoring inherited properties such as "constructor". */
export const ownEntry = <Entry>(table: Record<string, Entry>, key: string): Entry | undefined => (Object.hasOwn(table, key) ? table[key] : undefined)
