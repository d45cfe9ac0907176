/*
 * Applies one change request to the shared catalogue: it publishes an episode, removes or patches
 * a record, or adds shows in bulk. Records in maps and those in the lists of screens take
 * different paths through `change`. New episodes and shows are copies of existing ones, chosen
 * through `records()` but read from `catalogue`. Listeners are told once, after the last edit.
 */
import type {Episode, EpisodeType} from '../seed/types.ts'
import {catalogue} from './catalogue.ts'
import {Refusal} from './http.ts'
import {records} from './records.ts'

// Changes that tests make to the catalogue at run time. The next reset reverts them.

type Target = {type: string; id: string}
type CatalogueChange = {
  publish?: {seriesID: string; type?: EpisodeType; plusOnly?: boolean}
  remove?: Target
  patch?: Target & {fields: object}
  /** Adds this many copies of existing shows, with three episodes each. */
  moreShows?: number
}
type Table = Map<string, object>

/** Records that are stored in a map by id. The parts of a screen are in `lists` below. */
const tables: Record<string, () => Table> = {
  // Looked up at each change, since `catalogue.reset` assigns new values to these properties.
  series: () => catalogue.series,
  season: () => catalogue.seasons,
  episode: () => catalogue.episodes,
  curatedMix: () => catalogue.mixes,
  host: () => catalogue.hosts,
  genre: () => catalogue.genres,
  screen: () => catalogue.screens,
  discoveryScreen: () => catalogue.discoveryScreens,
}
const lists: Record<string, () => {id: string}[][]> = {
  row: () => [...catalogue.screens.values()].map(screen => screen.rows),
  // Each row's items are a list of their own; `change` edits the first list that holds the id.
  item: () => [...catalogue.screens.values()].flatMap(screen => screen.rows.map(row => row.collection.items)),
  discoveryRow: () => [...catalogue.discoveryScreens.values()].map(screen => screen.rows),
}

function change({type, id}: Target, fields: object | undefined): void {
  const table = tables[type]?.()
  const former = table?.get(id)
  const list = lists[type]?.().find(items => items.some(item => item.id === id))
  if (table && former) {
    // The entry is replaced, not modified, so whoever holds the former object sees no change.
    if (fields) table.set(id, {...former, ...fields})
    else table.delete(id)
  } else if (list) {
    const place = list.findIndex(item => item.id === id)
    // Without fields, nothing is put back in place of the item, which removes it.
    list.splice(place, 1, ...(fields ? [{...list[place], id, ...fields}] : []))
  } else {
    throw new Refusal(404, {message: `There is no ${type} ${id}.`})
  }
}

/** Publishes a copy of the newest episode, dated now. A free episode is copied from a free one. */
function publishEpisode({seriesID, type = 'full', plusOnly = false}: NonNullable<CatalogueChange['publish']>): Episode {
  const episodes = records().episodesOfSeries.get(seriesID) ?? []
  const newest = episodes.findLast(episode => plusOnly || episode.hasMedia) ?? episodes.at(-1)
  const model = catalogue.episodes.get(newest?.id ?? '')
  if (!model) throw new Refusal(404, {message: `There is no show ${seriesID} with an episode to go by.`})
  // Show 12 gets 12900 first, or 12901 if that is taken, and so on.
  let place = 900
  while (catalogue.episodes.has(`${seriesID}${place}`)) place++
  const id = `${seriesID}${place}`
  const now = new Date().toISOString()
  // Replacing the id in the JSON text also changes it inside longer strings and nested objects,
  // and the copy shares nothing with the model.
  const copy: Episode = JSON.parse(JSON.stringify(model).replaceAll(model.id, id))
  const free = plusOnly ? {duration: 0, publishDate: null, media: []} : {publishDate: now}
  const dates = {releaseDate: now, publishDatePlus: now, createdAt: now, updatedAt: now}
  const episodeNumber = type === 'full' ? (model.episodeNumber ?? 0) + 1 : null
  // `free` comes last: for a Plus-only episode it clears the free duration, date and media that
  // the copy brought along.
  const episode = {...copy, title: `New: ${model.title}`, episodeType: type, episodeNumber, ...dates, ...free}
  catalogue.episodes.set(id, episode)
  return episode
}

/** Copies get the ids after the last show, and share the artwork of the original. */
function addShows(count: number): void {
  const models = [...records().series.values()]
  // If the highest id is 40, two new shows become 41 and 42. The models are listed before the
  // loop, so copies are not copied again.
  const first = Math.max(...models.map(({id}) => Number(id))) + 1
  for (let index = 0; index < count; index++) {
    const model = catalogue.series.get(models[index % models.length]?.id ?? '')
    if (!model) continue
    const id = String(first + index)
    catalogue.series.set(id, {...model, id, title: `${model.title} ${id}`, slug: `${model.slug}-${id}`})
    for (const [place, episode] of (records().episodesOfSeries.get(model.id) ?? []).slice(-3).entries()) {
      // The episodes of a new show 41 are 41001 to 41003.
      const episodeID = `${id}00${place + 1}`
      const source = catalogue.episodes.get(episode.id)
      if (source) catalogue.episodes.set(episodeID, {...source, id: episodeID, historyEpisodeId: episodeID, seriesID: id, seasonID: '0', seasonNumber: null})
    }
  }
}

export function changeCatalogue({publish, remove, patch, moreShows}: CatalogueChange): Episode | undefined {
  // Publishing goes first, so the same request may remove the episode it was copied from.
  const episode = publish && publishEpisode(publish)
  if (remove) change(remove, undefined)
  if (patch) change(patch, patch.fields)
  if (moreShows) addShows(moreShows)
  catalogue.changed()
  return episode
}
