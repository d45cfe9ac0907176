import {pictures} from './addresses.ts'
import {discoveryScreens} from './discovery.ts'
import {genres} from './genres.ts'
import {hosts} from './hosts.ts'
import {mixes} from './mixes.ts'
import {recordsOf} from './records.ts'
import {dynamicCollections, screens} from './screens.ts'
import {shows} from './shows.ts'
import type {CatalogueData, Genre, Host, Series} from './types.ts'

const byId = <T extends {id: string}>(records: T[]) => new Map(records.map(record => [record.id, record]))

/** Returns a new copy of all seeded shows and screens. */
export function describeCatalogue(): CatalogueData {
  const records = shows.map(recordsOf)
  const series = records.map(record => record.series)
  for (const show of series) show.relatedSeries = relatedTo(show, series)
  const since = series[0]?.createdAt ?? ''
  const dates = {createdAt: since, updatedAt: since}
  return structuredClone({
    series: byId(series),
    seasons: byId(records.flatMap(record => record.seasons)),
    episodes: byId(records.flatMap(record => record.episodes)),
    mixes: byId(mixes),
    hosts: byId(Object.entries(hosts).map(([id, {look, ...host}]): Host => ({id, ...host, portrait: look ? pictures('host', id) : []}))),
    genres: byId(Object.entries(genres).map(([id, [name, description]]): Genre => ({id, name, description, ...dates}))),
    screens: new Map(screens.map(screen => [screen.type, screen])),
    discoveryScreens: byId(discoveryScreens),
    dynamicCollections: new Map(Object.entries(dynamicCollections)),
  })
}

function relatedTo(show: Series, all: Series[]): string[] {
  const shared = (other: Series) => other.genreIDs.filter(genre => show.genreIDs.includes(genre)).length
  return all
    .filter(other => other.id !== show.id && shared(other) > 0)
    .sort((a, b) => shared(b) - shared(a) || b.latestMonthlyPopularity - a.latestMonthlyPopularity)
    .slice(0, 6)
    .map(other => other.id)
}
