import {trace} from '#/core/logger/logger'
import {Filter, getFilteredEpisodes, sortEpisodes} from '#/data/content/episodeLists'
import {getEpisodeProgress} from '#/data/content/progress'
import type {Episode} from '#/data/content/records'
import {EPISODE_CARD_FIXED_HEIGHT, EPISODE_CARD_VARIABLE_HEIGHT, EPISODE_CARD_VARIABLE_HEIGHT_LARGE} from '../layout'
import {getCompletedEpisodeIds, type ProgressById} from './progress'
import {measureTitle} from './titles'

/** An episode with its measured title. */
export type PreparedEpisode = Episode & {titleTruncated: string; numLines: number}
/** The data of a list row, with the progress from `withProgress`. */
export type EpisodeRow = PreparedEpisode & {fontScale: number; playListIndex?: string}

type Preparation = {episodes: readonly Episode[]; isEntitled: boolean; fontScale: number; isCuratedMix?: boolean}

export const prepareEpisodes = ({episodes, isCuratedMix, ...options}: Preparation): Promise<PreparedEpisode[]> =>
  Promise.all(
    episodes.map(async item => {
      const {titleTruncated, titleActualNumLines} = await measureTitle({item, ...options})
      // In a playlist, "Part 1 of 3" takes an extra line.
      return {...item, titleTruncated, numLines: Math.min(titleActualNumLines + (isCuratedMix ? 1 : 0), 3)}
    }),
  )

/** Replaces the episode's `listeningHistory` with the user's latest progress. */
export const withProgress = <Shown extends Episode>(episode: Shown, progress: ProgressById): Shown => ({
  ...episode,
  listeningHistory: {items: [{percentageCompleted: progress[episode.id] ?? 0}]},
})

type RowInputs = {
  episodes: readonly PreparedEpisode[]
  progress: ProgressById
  currentFilter?: string
  sortBy?: string
  isSerialized?: boolean
  isCuratedMix?: boolean
  fontScale: number
}

function episodeNumberOf({id, episodeNumber}: Partial<Episode>): number {
  if (episodeNumber == null) trace(`useEpisodeList: episodeNumber undefined for ID ${id}`)
  return episodeNumber ?? 0
}

/** Applies the user's filter and sort order. Playlists keep their own order. */
export function buildRows({episodes, progress, currentFilter, sortBy, isSerialized, isCuratedMix, fontScale}: RowInputs): EpisodeRow[] {
  // Downloads are already filtered.
  const shown =
    currentFilter === Filter.FILTER_DOWNLOADS
      ? [...episodes]
      : (getFilteredEpisodes({episodes, completedEpisodeIDs: getCompletedEpisodeIds(progress), currentFilter}) as PreparedEpisode[])
  if (!isCuratedMix) sortEpisodes({episodes: shown, sortBy, isSerialized, secondarySortKeyFunction: episodeNumberOf})
  return shown.map((episode, index) => ({
    ...withProgress(episode, progress),
    fontScale,
    ...(isCuratedMix && {playListIndex: `Part ${index + 1} of ${shown.length}`}),
  }))
}

/** Whether a row would render the same, to skip re-rendering it. */
export const isSameRow = (before: EpisodeRow, after: EpisodeRow): boolean =>
  before.id === after.id &&
  before.fontScale === after.fontScale &&
  before.titleTruncated === after.titleTruncated &&
  before.numLines === after.numLines &&
  before.playListIndex === after.playListIndex &&
  getEpisodeProgress(before) === getEpisodeProgress(after)

export const getRowHeight = ({numLines, fontScale}: Pick<EpisodeRow, 'numLines' | 'fontScale'>): number =>
  (numLines === 3 ? EPISODE_CARD_VARIABLE_HEIGHT_LARGE : EPISODE_CARD_VARIABLE_HEIGHT) * fontScale + EPISODE_CARD_FIXED_HEIGHT

/** The offset of each row, and finally the total height. */
export function getOffsets(rows: readonly EpisodeRow[]): number[] {
  const offsets = [0]
  for (const row of rows) offsets.push((offsets.at(-1) ?? 0) + getRowHeight(row))
  return offsets
}
