import {store} from '../store.ts'
import type {ListeningHistory} from '../users.ts'

/** The state that the resolvers of one operation share. */
export type Context = {
  /** The user id from the token; null for guests and for the server's own queries. */
  user: string | null
  /** How many fields have been resolved. Undefined for the server's own queries, which have no limit. */
  fields?: number
  /** Caches the user's progress by episode id and by history id. A write clears it. */
  history?: Map<string, ListeningHistory[]>
}

/** `never`, so that each resolver can declare its own source and argument types. */
export type Resolvers = Record<string, Record<string, (source: never, args: never, context: Context) => unknown>>

/** The user's progress on an episode, including entries for a replaced episode with the same `historyEpisodeId`. */
export function historyOf(episode: {id: string; historyEpisodeId: string}, context: Context): ListeningHistory[] {
  if (!context.user) return []
  if (!context.history) {
    context.history = new Map()
    for (const entry of store.list<ListeningHistory>('history', `${context.user}-`)) {
      for (const id of new Set([entry.episodeID, entry.historyEpisodeID])) context.history.set(id, [...(context.history.get(id) ?? []), entry])
    }
  }
  return [...new Set([...(context.history.get(episode.id) ?? []), ...(context.history.get(episode.historyEpisodeId) ?? [])])]
}
