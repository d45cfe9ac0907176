/** What a table holds under a key that came from outside: none of them holds "constructor". */
export const ownEntry = <Entry>(table: Record<string, Entry>, key: string): Entry | undefined => (Object.hasOwn(table, key) ? table[key] : undefined)
