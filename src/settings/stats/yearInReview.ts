/*
 * Turns the server's yearly statistics into what the pages and stickers show. A response is
 * checked first; its total then decides the type of listener, its names select pictures, and its
 * numbers are formatted. The two default names tie these steps together: they fill the record of a
 * user without statistics and are also keys of the picture tables, so such a user passes through
 * the same code as everyone else. Nothing here keeps state.
 */
import earlyBird from '#/assets/images/listeningStats/EarlyBird.png'
import hatchling from '#/assets/images/listeningStats/Hatchling.png'
import mustang from '#/assets/images/listeningStats/Mustang.png'
import nightOwl from '#/assets/images/listeningStats/NightOwl.png'
import business from '#/assets/images/listeningStats/topics/BUSINESS.png'
import comedy from '#/assets/images/listeningStats/topics/COMEDY.png'
import entertainment from '#/assets/images/listeningStats/topics/ENTERTAINMENT&CULTURE.png'
import fiction from '#/assets/images/listeningStats/topics/FICTION.png'
import government from '#/assets/images/listeningStats/topics/GOVERNMENT.png'
import health from '#/assets/images/listeningStats/topics/HEALTH&FITNESS.png'
import history from '#/assets/images/listeningStats/topics/HISTORY.png'
import kids from '#/assets/images/listeningStats/topics/KIDS&FAMILY.png'
import mystery from '#/assets/images/listeningStats/topics/MYSTERY.png'
import news from '#/assets/images/listeningStats/topics/NEWS&POLITICS.png'
import personalGrowth from '#/assets/images/listeningStats/topics/PERSONALGROWTH.png'
import science from '#/assets/images/listeningStats/topics/SCIENCE.png'
import sports from '#/assets/images/listeningStats/topics/SPORTS.png'
import startListening from '#/assets/images/listeningStats/topics/STARTLISTENING.png'
import trueCrime from '#/assets/images/listeningStats/topics/TRUECRIME.png'
import type {ImageAsset, ListenerStats} from '#/data/content/records'

export type EndOfYearStats = NonNullable<ListenerStats['eoy']>

export type YearInReviewStats = {
  /** Can have a fraction. */
  totalMinutesListened: number
  /**
   * Only the total of minutes is checked when the response is read. This field and the ones below
   * pass through as they came, so code that uses them has to cope with null and undefined.
   */
  totalEpisodesCompleted?: number | null
  /**
   * A key of listeningAnimals, such as "night owl".
   */
  mostActiveListeningTimeOfDay?: string | null
  /**
   * A key of listeningTopics where there is a picture for it. On the sticker it is written in
   * capitals.
   */
  mostListenedGenre?: string | null
  /** The artwork of the top shows, most listened first. */
  mostListenedShowKeyartUrl?: (ImageAsset[] | null)[] | null
}

/**
 * Used as data, as the key of a picture and in the comparison by which Genre adds its last line,
 * so these places must keep sharing the constant. It also appears as text on the sticker when the
 * genre is missing.
 */
export const DEFAULT_GENRE_NAME = 'Start Listening to Discover Yours'
/**
 * Must remain a key of listeningAnimals: Animal falls back to it for unknown names and draws
 * nothing if that entry is gone.
 */
export const DEFAULT_ANIMAL_NAME = 'fresh hatchling'

/**
 * The same object is returned for each user without statistics, so callers must not change it. It
 * has no artwork list, which leaves all four top shows without images of their own.
 */
const NO_STATS: YearInReviewStats = {
  totalMinutesListened: 0,
  totalEpisodesCompleted: 0,
  mostActiveListeningTimeOfDay: DEFAULT_ANIMAL_NAME,
  mostListenedGenre: DEFAULT_GENRE_NAME,
}

/** Parses the response. "BadRequest" means that the user has no statistics; anything else without a total is an error, and returns null. */
export function readYearInReview(response: (Partial<YearInReviewStats> & {name?: string}) | null): YearInReviewStats | null {
  // Has to come before the check of the total, which would otherwise report a user without
  // statistics as an error.
  if (response?.name === 'BadRequest') return NO_STATS
  // Tests the type and not the truth of the value, because a total of 0 is valid. The total is
  // repeated after the spread since the check narrows only that property, and the return type
  // demands a number.
  return typeof response?.totalMinutesListened === 'number' ? {...response, totalMinutesListened: response.totalMinutesListened} : null
}

// ---- Listener types

const listenerTypes = {
  PODCASTPOWERHOUSE: {name: 'PODCAST POWERHOUSE', description: "You're a true podcast aficionado, breezing through episodes like a pro."},
  LOYAL: {name: 'LOYAL LISTENER', description: 'Podcasts are part of your routine, keeping you entertained wherever you go.'},
  LAIDBACK: {name: 'LAIDBACK LISTENER', description: 'A casual podcast fan for now, we can’t wait for you to discover your next fave!'},
}

/**
 * Both limits belong to the middle type: 500 and 2500 minutes are loyal, 499.9 is laidback and
 * 2500.5 is a powerhouse. An undefined total counts as 0.
 */
export function getListenerType(minutes = 0) {
  if (minutes > 2500) return listenerTypes.PODCASTPOWERHOUSE
  return minutes >= 500 ? listenerTypes.LOYAL : listenerTypes.LAIDBACK
}

// ---- Images, by the server's names

export const listeningAnimals: Record<string, {name: string; time: string; image: number} | undefined> = {
  [DEFAULT_ANIMAL_NAME]: {name: 'FRESH HATCHLING', time: 'JUST GETTING STARTED', image: hatchling},
  'midday mustang': {name: 'MIDDAY MUSTANG', time: '12PM-6PM', image: mustang},
  'early bird': {name: 'EARLY BIRD', time: '5AM-12PM', image: earlyBird},
  'night owl': {name: 'NIGHT OWL', time: '6PM-5AM', image: nightOwl},
}

/**
 * The names must match the server's exactly. The value type includes undefined so that callers
 * have to handle a genre without a picture, which Genre does by writing the name. The numbers are
 * the asset references that React Native's bundler puts in place of imported images.
 */
export const listeningTopics: Record<string, number | undefined> = {
  Science: science,
  Mystery: mystery,
  Business: business,
  Comedy: comedy,
  History: history,
  'True Crime': trueCrime,
  'News & Politics': news,
  'Entertainment & Culture': entertainment,
  'Health & Fitness': health,
  'Kids & Family': kids,
  'Personal Growth & Relationships': personalGrowth,
  [DEFAULT_GENRE_NAME]: startListening,
  Sports: sports,
  Government: government,
  Fiction: fiction,
}

// ---- Numbers

/** With the thousands separators of the user's locale. */
export const formatTotal = (total?: number | null): string => (total || 0).toLocaleString()

/** Seconds are rounded separately, so 59.999 minutes become 59 minutes and 60 seconds. */
export const splitMinutes = (minutes: number) => ({
  hours: Math.floor(minutes / 60),
  minutes: Math.floor(minutes % 60),
  seconds: Math.round((minutes % 1) * 60),
})
