/*
 * Expands a short show description into a series, its seasons and its episodes. `recordsOf` walks
 * the seasons first, then the loose episodes, then the extras, and an episode's position in that
 * walk gives its default id. The id in turn selects pictures, media files and the generated
 * length. `episodeIDs` repeats the walk without building records, so the two must keep the same
 * order. Dates are counted back from `settings.seedNow` and not from the current time.
 */
import {chance, hash} from '../src/artwork/shapes.ts'
import {settings} from '../src/settings.ts'
import {media, pictures} from './addresses.ts'
import type {EpisodeDetails, EpisodeRun, EpisodeSource, ShowSource} from './sources.ts'
import type {Episode, MediaAsset, Popularity, Season, Series} from './types.ts'

// Builds the full records from the short descriptions in `shows/`.

const DAY = 86_400_000
/** The length in seconds of the promotion at the start of the free feed. */
const PROMOTION = 10

type ShowRecords = {series: Series; seasons: Season[]; episodes: Episode[]}

/**
 * Episodes outside a season get the season number null, and a missing run is dropped, so a show
 * may have any combination of the three sources.
 */
export function recordsOf(show: ShowSource): ShowRecords {
  const seasons = show.seasons ?? []
  const runs = [
    ...seasons.map((run, index) => ({run, seasonNumber: index + 1})),
    ...[show.episodes, show.extras].flatMap(run => (run ? [{run, seasonNumber: null}] : [])),
  ]
  // Counts the episodes in the runs before this one. With seasons of 10 and 8 episodes followed by
  // extras, `before(2)` is 18, so the first extra has place 19.
  const before = (place: number) => runs.slice(0, place).reduce((sum, {run}) => sum + run.list.length, 0)
  return {
    series: seriesOf(show),
    seasons: seasons.map(({title, description}, index) => seasonOf(show, index + 1, title, description)),
    episodes: runs.flatMap(({run, seasonNumber}, place) => run.list.map((_, index) => episodeOf(show, run, seasonNumber, index, before(place) + index + 1))),
  }
}

/**
 * All dates and figures follow from the seed time and the show's single `popularity` number. The
 * series counts as created 900 days before the seed time and updated at it.
 */
function seriesOf(show: ShowSource): Series {
  const date = new Date(settings.seedNow.getTime() - 900 * DAY).toISOString()
  const dates = {createdAt: date, updatedAt: settings.seedNow.toISOString()}
  const monthlyUsers = show.popularity * 1000
  // `share` scales all four figures. With a popularity of 50 there are 50,000 monthly users, which
  // at share 1 gives 950,000 for all time, 13,889 a week and 2,273 a day; at 0.23 the monthly
  // figure is 11,500.
  const popularity = (id: string, share: number): Popularity => ({
    id,
    allTime: Math.round(monthlyUsers * share * 19),
    monthly: Math.round(monthlyUsers * share),
    weekly: Math.round((monthlyUsers * share) / 3.6),
    daily: Math.round((monthlyUsers * share) / 22),
    sourceSeriesID: show.id,
    ...dates,
  })
  const [worldwide, british] = [popularity(`${show.id}-popularity`, 1), popularity(`${show.id}-popularity-gb`, 0.23)]
  // Gives one entry per episode and feature, so repeats are normal here; the `Set` further down
  // removes them.
  const features = (show.episodes?.list ?? []).flatMap(([, , more]) => [...(more?.atmos ? ['atmos' as const] : []), ...(more?.video ? ['video' as const] : [])])
  const description = paragraphs(show.description)
  // The sentence about missing ads is added only if the show is neither exclusive nor a product
  // tie-in; otherwise both descriptions are equal.
  return {
    id: show.id,
    title: show.title,
    slug: slug(show.shortTitle ?? show.title),
    description,
    descriptionPlus: show.exclusive || show.productTieIn ? description : `${description}<p>Without ads for Brimola+ listeners.</p>`,
    images: pictures('series', show.id, 'seriesImage', show.pictureWidths),
    cinemagraphs: show.animated ? [{url: media(`moving/${show.id}.webp`), contentType: 'image/webp'}] : [],
    videoTrailers: show.videoTrailer ? [{url: media(`trailer/${show.id}.mp4`), contentType: 'video/mp4'}] : [],
    genreIDs: show.genres,
    hostIDs: show.hosts,
    genreKeywords: show.genres.join(','),
    mediaFeatureKeywords: [...new Set(features)],
    keywords: show.keywords ?? [],
    networkKeywords: [],
    genreExternal: [],
    order: show.order ?? 'non_serialized',
    seasonality: show.seasonality ?? 'always_on',
    frequency: show.frequency ?? 'weekly',
    exclusive: Boolean(show.exclusive),
    exclusiveSeasons: Boolean(show.exclusiveSeasons),
    exclusiveEarlyAccessEpisodes: Boolean(show.exclusiveEarlyAccessEpisodes),
    exclusiveBonusEpisodes: Boolean(show.exclusiveBonusEpisodes),
    adFreeEpisodesAvailable: !show.productTieIn,
    explicit: Boolean(show.explicit),
    childFriendly: Boolean(show.childFriendly),
    featuredEpisode: show.featuredEpisode ?? null,
    featuredSeason: show.featuredSeason ?? null,
    seriesPopularityId: worldwide.id,
    latestMonthlyPopularity: worldwide.monthly,
    latestMonthlyPopularityGB: british.monthly,
    latestDailyPopularityUS: worldwide.daily,
    latestDailyPopularityGB: british.daily,
    popularity: worldwide,
    popularityGB: british,
    language: show.language ?? 'en',
    markets: ['US', 'GB'],
    plusFeedId: `plus-${show.id}`,
    spotifyShowId: null,
    seriesType: show.productTieIn ? 'Product Tie in' : 'Podcast',
    relatedSeries: [],
    relatedSeriesLastUpdated: dates.updatedAt,
    ...dates,
  }
}

/**
 * The id, such as '1007-1', is built again in `episodeOf` for `seasonID` and written out in
 * `screens.ts`, so its form can't change in one place alone.
 */
function seasonOf(show: ShowSource, seasonNumber: number, title: string, description: string): Season {
  const id = `${show.id}-${seasonNumber}`
  const text = paragraphs(description)
  return {
    id,
    seriesID: show.id,
    seasonNumber,
    title,
    description: text,
    descriptionPlus: text,
    images: pictures('season', id, 'seasonImage', show.pictureWidths),
    cinemagraphs: [],
  }
}

/** `place` is the position in the show, `index` the position in the run. */
function episodeOf(show: ShowSource, run: EpisodeRun, seasonNumber: number | null, index: number, place: number): Episode {
  // The cast holds because `index` comes from mapping over this same list. An episode may consist
  // of a title and a text alone, hence the empty default for `more`.
  const [title, text, more = {}] = run.list[index] as EpisodeSource
  // An episode's own `plusOnly` wins over that of its run, even when it is false, because a
  // default applies only to undefined.
  const {type = 'full', plusOnly = run.plusOnly, earlyAccess = 0} = more
  const id = idOf(show, more, place)
  const released = releaseOf(show, run, index, more.daysAgo)
  const date = released.toISOString()
  const description = paragraphs(text)
  // This is the length without the promotion. If it is 1,800 seconds, the free version lasts
  // 1,810, and an episode for subscribers only reports 0 for the free one.
  const durationPlus = more.seconds ?? lengthOf(show, id)
  // Later entries of a run count as more popular. With a show popularity of 50 and ten episodes,
  // the first gets 50,000 / 12 = 4,167 and the last 50,000 / 3 = 16,667. The divisor never falls
  // below 3.
  const popularity = Math.round((show.popularity * 1000) / (run.list.length - index + 2))
  // Season numbers start at 1, so the truth test singles out null, for which `seasonID` is '0'. An
  // episode for subscribers only has no free media and no free publishing date, but keeps
  // `releaseDate`. With `earlyAccess` 7, subscribers get it a week before that date. A title
  // without Latin letters or digits has an empty slug, so the id takes its place.
  return {
    id,
    seriesID: show.id,
    seasonID: seasonNumber ? `${show.id}-${seasonNumber}` : '0',
    seasonNumber,
    historyEpisodeId: more.replaces ?? id,
    title,
    titleRaw: title,
    slug: slug(title) || id,
    description: description + (more.notes?.free ?? ''),
    descriptionPlus: description + (more.notes?.plus ?? ''),
    duration: plusOnly ? 0 : durationPlus + PROMOTION,
    durationPlus,
    publishDate: plusOnly ? null : date,
    publishDatePlus: new Date(released.getTime() - earlyAccess * DAY).toISOString(),
    releaseDate: date,
    episodeNumber: more.number ?? (type === 'full' ? numberOf(run, index) : null),
    episodeType: type,
    explicit: more.explicit ?? Boolean(show.explicit),
    childFriendly: Boolean(show.childFriendly),
    images: more.noPicture ? [] : pictures('episode', id, 'episodeImage', show.pictureWidths),
    cinemagraphs: [],
    media: plusOnly ? [] : [stream(media(`free/${id}.mp3`), 'audio/mpeg')],
    mediaPlus: [
      stream(media(`plus/${id}.mp3`), 'audio/mpeg'),
      ...(more.atmos ? [stream(media(`atmos/${id}.mp3`), 'audio/mpeg', 'atmos')] : []),
      ...(more.video ? [stream(media(`${more.video === 'stream' ? 'stream' : 'video'}/${id}.m3u8`), 'application/x-mpegurl', 'video')] : []),
    ],
    mediaFeatureKeywords: [...(more.atmos ? ['atmos' as const] : []), ...(more.video ? ['video' as const] : [])],
    guid: `brimola-${id}`,
    sourceGuid: `free-${id}`,
    sourceGuidPlus: `plus-${id}`,
    keywords: [],
    latestMonthlyPopularity: popularity,
    isV2EpisodeId: false,
    episodeOrderingKey: `${date}#${id}`,
    createdAt: date,
    updatedAt: date,
  }
}

/**
 * `place` starts at 1: place 13 of show 1001 gives '1001013'. An `id` in the details replaces only
 * the part after the show id, and the episode still takes up a place. Inserting an episode shifts
 * the default ids of all that follow it, including ids that mixes and screens name literally.
 */
const idOf = (show: ShowSource, more: EpisodeDetails | undefined, place: number) => show.id + (more?.id ?? String(place).padStart(3, '0'))

/** The ids of all episodes of a show, in the order of its source file. */
export const episodeIDs = (show: ShowSource) =>
  [...(show.seasons ?? []), show.episodes, show.extras].flatMap(run => run?.list ?? []).map(([, , more], index) => idOf(show, more, index + 1))

/**
 * Counts full episodes up to and including this one, starting again in each run. For a trailer, a
 * full episode, a bonus and another full one, the full ones get 1 and 2. An explicit `number`
 * doesn't affect the count for later episodes.
 */
const numberOf = (run: EpisodeRun, index: number) => run.list.slice(0, index + 1).filter(([, , more]) => (more?.type ?? 'full') === 'full').length

/** In seconds. End-to-end tests wait for episodes to end, so there they are short. */
function lengthOf(show: ShowSource, id: string): number {
  // `minutes` holds the two bounds of the range. The text passed to `chance` contains the episode
  // id, so a changed id can change the length as well.
  return settings.forJourneys ? 30 : Math.round(chance(`length ${id}`).between(...show.minutes) * 60)
}

function releaseOf(show: ShowSource, run: EpisodeRun, index: number, daysAgo?: number): Date {
  // Runs are listed from oldest to newest. In a list of five, index 1 is three steps from the
  // newest; with `newest` 2 and `every` 7 it came out 2 + 21 = 23 days before the seed time.
  const fromNewest = run.list.length - 1 - index
  const date = new Date(settings.seedNow.getTime() - (daysAgo ?? run.newest + (run.weekdays ? 0 : fromNewest * run.every)) * DAY)
  // Runs on weekdays add no spacing in the line above, because `toWorkingDay` takes those steps
  // here, skipping weekends. Doing both would count them twice.
  if (run.weekdays) toWorkingDay(date, fromNewest * run.every)
  // Each show has its own time of day, so that the newest episodes of all shows have a stable order.
  return new Date(date.getTime() - (hash(show.id) % 170) * 60_000)
}

/** Moves a date back by this many working days, after moving a weekend back to Friday. */
function toWorkingDay(date: Date, days: number): void {
  // Uses UTC throughout, so the result doesn't depend on the time zone of the machine.
  const weekend = () => date.getUTCDay() === 0 || date.getUTCDay() === 6
  // Moves at least one day, then on past a weekend: from Monday it passes Sunday and Saturday and
  // stops at Friday.
  const back = () => {
    do date.setUTCDate(date.getUTCDate() - 1)
    while (weekend())
  }
  // Has to come before the counting. A Sunday with 0 days becomes Friday and with 1 day Thursday;
  // without this step the first would stay on Sunday.
  if (weekend()) back()
  for (let day = 0; day < days; day++) back()
}

/**
 * A plain audio stream has no feature name and is 'standard'; Atmos and video are 'high'.
 */
const stream = (url: string, contentType: string, featureName: 'atmos' | 'video' | null = null): MediaAsset => ({
  url: {url, contentType, featureName, style: null},
  resolution: featureName ? 'high' : 'standard',
})

/**
 * Blank lines separate paragraphs, and an empty text gives an empty string, not an empty
 * paragraph. The text is inserted as it is, so entities such as `&amp;` pass through.
 */
const paragraphs = (text: string) =>
  text
    .split('\n\n')
    .filter(Boolean)
    .map(paragraph => `<p>${paragraph}</p>`)
    .join('')

/**
 * The order matters. NFD first splits an accented letter into letter and mark, so that removing
 * the mark leaves the letter. `&amp;` has to go before the punctuation, or 'amp' would remain.
 * 'Don’t &amp; Café' becomes 'dont-and-cafe'. Each run of other characters turns into one hyphen,
 * so trimming a single one at either end is enough.
 */
const slug = (title: string) =>
  title
    .normalize('NFD')
    .toLowerCase()
    .replace(/&amp;/g, 'and')
    .replace(/[\u0300-\u036f’]/g, '')
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '')
