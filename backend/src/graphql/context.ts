import {store} from '../store.ts'
import type {ListeningHistory} from '../users.ts'

/** What the resolvers of one operation share. */
export type Context = {
  /** The listener whose token the operation carries; null for guests and for the catalogue's own documents. */
  user: string | null
  /** How many fields have been resolved. Absent for documents of our own, which have no limit. */
  fields?: number
  /** The listener's progress by episode id and by history id; made when first asked for, dropped by a write. */
  history?: Map<string, ListeningHistory[]>
}

/** A resolver names the types of its own source and arguments. */
export type Resolvers = Record<string, Record<string, (source: never, args: never, context: Context) => unknown>>

/** Entries for an episode or for another one that keeps its progress under the same id. */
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
