import type {Art} from '../src/artwork/covers.ts'
import type {PaletteName} from '../src/artwork/palettes.ts'
import type {Look} from '../src/artwork/portrait.ts'
import type {Host} from './types.ts'

// The types of the short descriptions in `shows/`, from which `records.ts` builds the full records.

export type ShowSource = {
  id: string
  title: string
  /** For artwork and URLs, if the title is too long or has characters that the artwork's fonts lack. */
  shortTitle?: string
  /** Plain text; an empty line separates paragraphs. */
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
  /** Monthly users, in thousands. */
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
  /** The widths of the artwork, by default 400, 1400 and 3000. */
  pictureWidths?: number[]
  seasons?: SeasonSource[]
  /** Episodes of a show without seasons. */
  episodes?: EpisodeRun
  /** Episodes without a season, such as trailers. */
  extras?: EpisodeRun
}

export type SeasonSource = EpisodeRun & {title: string; description: string}

export type EpisodeRun = {
  /** The age of the newest episode and the interval between episodes, in days. */
  newest: number
  every: number
  /** Skips Saturdays and Sundays. */
  weekdays?: boolean
  plusOnly?: boolean
  /** Oldest first. */
  list: EpisodeSource[]
}

/** `more` overrides the defaults of the run. */
export type EpisodeSource = [title: string, description: string, more?: EpisodeDetails]

export type EpisodeDetails = {
  /** The part of the id after the show's id. */
  id?: string
  type?: 'full' | 'bonus' | 'trailer'
  number?: number | null
  daysAgo?: number
  /** The duration in the plus feed. */
  seconds?: number
  plusOnly?: boolean
  explicit?: boolean
  /** How many days earlier the plus feed has the episode. */
  earlyAccess?: number
  atmos?: boolean
  video?: 'file' | 'stream'
  noPicture?: boolean
  /** HTML after the description, for free users and for subscribers. */
  notes?: {free: string; plus: string}
  /** The id of the former episode that this one replaces. */
  replaces?: string
}

export type HostSource = Omit<Host, 'id' | 'portrait'> & {look?: [Look, PaletteName]}
