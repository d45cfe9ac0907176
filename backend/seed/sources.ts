import type {Art} from '../src/artwork/covers.ts'
import type {PaletteName} from '../src/artwork/palettes.ts'
import type {Look} from '../src/artwork/portrait.ts'
import type {Host} from './types.ts'

// How a show is written down in `shows/`. `records.ts` makes the full records from it.

export type ShowSource = {
  id: string
  title: string
  /** On pictures and in addresses, where the title is too long or in letters that the drawing fonts lack. */
  shortTitle?: string
  /** Paragraphs are separated by an empty line. */
  description: string
  genres: string[]
  /** Host ids, see `hosts.ts`. */
  hosts: string[]
  art: Art
  language?: string
  keywords?: string[]
  order?: 'serialized' | 'non_serialized'
  seasonality?: 'always_on' | 'mini_series'
  frequency?: 'daily' | 'weekly' | 'limited' | 'seasonal'
  /** Listeners a month, in thousands. */
  popularity: number
  /** Shortest and longest episode, in minutes. */
  minutes: [number, number]
  exclusive?: boolean
  exclusiveSeasons?: boolean
  exclusiveEarlyAccessEpisodes?: boolean
  exclusiveBonusEpisodes?: boolean
  explicit?: boolean
  childFriendly?: boolean
  featuredEpisode?: string
  featuredSeason?: string
  productTieIn?: boolean
  videoTrailer?: boolean
  animated?: boolean
  /** Widths in which the artwork exists; 400, 1400 and 3000 unless said. */
  pictureWidths?: number[]
  seasons?: SeasonSource[]
  /** Episodes of a show without seasons. */
  episodes?: EpisodeRun
  /** What belongs to no season: trailers, mostly. */
  extras?: EpisodeRun
}

export type SeasonSource = EpisodeRun & {title: string; description: string}

export type EpisodeRun = {
  /** How many days ago the newest of `list` came out, and how many days lie between two. */
  newest: number
  every: number
  /** No episode on Saturdays and Sundays. */
  weekdays?: boolean
  plusOnly?: boolean
  /** From the first to the newest. */
  list: EpisodeSource[]
}

/** Title, description, and whatever is unlike its neighbours. */
export type EpisodeSource = [title: string, description: string, more?: EpisodeDetails]

export type EpisodeDetails = {
  /** The part of the id that follows the show's. */
  id?: string
  type?: 'full' | 'bonus' | 'trailer'
  number?: number | null
  daysAgo?: number
  /** Length of the plus feed. */
  seconds?: number
  plusOnly?: boolean
  explicit?: boolean
  /** Days by which the plus feed is ahead. */
  earlyAccess?: number
  atmos?: boolean
  video?: 'file' | 'stream'
  noPicture?: boolean
  /** HTML that follows the description, and what stands there for listeners with Brimola+. */
  notes?: {free: string; plus: string}
  /** The id of the episode whose place this one took. */
  replaces?: string
}

export type HostSource = Omit<Host, 'id' | 'portrait'> & {look?: [Look, PaletteName]}
