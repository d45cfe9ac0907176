/*
 * Draws pictures on demand, by kind and id. Records come from the live catalogue, so changed
 * titles show up, while the art of shows comes from the seed and is looked up by show id.
 * `drawingOf` returns undefined when the record or its art is missing, and `poster` calls it again
 * to rework another drawing.
 */
import {discoveryArt} from '../seed/discovery.ts'
import {hosts} from '../seed/hosts.ts'
import {cardPictures} from '../seed/pictures.ts'
import {shows} from '../seed/shows.ts'
import {banner, episodeCover, hostPortrait, lowerLettering, mixCover, seasonCover, showCover} from './artwork/covers.ts'
import {catalogue} from './catalogue.ts'
import {ownEntry} from './ownEntry.ts'
import {seriesOfMix} from './records.ts'

// The artwork of each record of the catalogue, as SVG.

const arts = new Map(shows.map(show => [show.id, show.art]))

const drawings: Record<string, (id: string) => string | undefined> = {
  series(id) {
    // A show added at run time has no art under its own id, and so no drawing.
    const [series, art] = [catalogue.series.get(id), arts.get(id)]
    return series && art && showCover(art, titleOf(id), id)
  },
  season(id) {
    const season = catalogue.seasons.get(id)
    const art = arts.get(season?.seriesID ?? '')
    return season && art && seasonCover(art, titleOf(season.seriesID), season.title, id, season.seasonNumber)
  },
  episode(id) {
    const episode = catalogue.episodes.get(id)
    const art = arts.get(episode?.seriesID ?? '')
    if (!episode || !art) return undefined
    // UTC keeps the weekday the same whatever the server's time zone.
    const weekday = new Date(episode.releaseDate).toLocaleDateString('en', {weekday: 'short', timeZone: 'UTC'})
    const mark = {number: String(episode.episodeNumber ?? ''), weekday, none: ''}[art.mark ?? 'number']
    // The rest of the id is the episode's place: 12900 of show 12 gives 900.
    return episodeCover(art, titleOf(episode.seriesID), id, Number.parseInt(id.slice(episode.seriesID.length), 10), mark)
  },
  mix(id) {
    const mix = catalogue.mixes.get(id)
    return (
      mix &&
      mixCover(
        mix.title,
        seriesOfMix(mix).flatMap(series => arts.get(series) ?? []),
        id,
      )
    )
  },
  poster(id) {
    // `series-12` splits at the first hyphen into kind and id. A poster of a poster is refused,
    // which ends the recursion.
    const [, kind = '', of = ''] = /^(\w+?)-(.+)$/.exec(id) ?? []
    const cover = kind !== 'poster' && drawingOf(kind, of)
    return cover ? lowerLettering(cover) : undefined
  },
  host(id) {
    const look = ownEntry(hosts, id)?.look
    return look && hostPortrait(...look)
  },
  cover(id) {
    const entry = discoveryArt.get(id)
    return entry && banner(entry.art, entry.title, id, 1074, 600)
  },
  // Without a title, since the application renders one over it.
  header(id) {
    const entry = discoveryArt.get(id)
    return entry && banner(entry.art, '', id, 1290, 600)
  },
  card(id) {
    const card = ownEntry(cardPictures, id)
    if (!card) return undefined
    // Heights are relative to the width: 0.5 gives a banner of 1000 by 500, and 1 a cover.
    return card.height === 1 ? showCover(card.art, card.title, id) : banner(card.art, card.title, id, 1000, Math.round(1000 * card.height))
  },
}

/** By title, not by id: a title that a test has changed is then shown as it is. */
const shortTitles = new Map(shows.flatMap(({title, shortTitle}) => (shortTitle ? [[title, shortTitle]] : [])))
/** A show's title as artwork shows it. */
export const lettered = (title: string) => shortTitles.get(title) ?? title
/**
 * Reads the current title; a show that is gone gives an empty one.
 */
const titleOf = (seriesID: string) => lettered(catalogue.series.get(seriesID)?.title ?? '')

export const drawingOf = (kind: string, id: string): string | undefined => ownEntry(drawings, kind)?.(id)
