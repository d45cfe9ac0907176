import {applyMiddleware, legacy_createStore} from 'redux'
import {thunk} from 'redux-thunk'
import {vi} from 'vitest'
import type {DownloadedEpisodeItem, Episode} from '#/data/content/records'
import {updateCachedUserData} from '#/data/session/currentUser'
import {runSignOutHooks} from '#/data/session/signOutHooks'
import {type AppDispatch, rootReducer} from '#/data/store/rootReducer'
import {AUDIOPLAYER_SET_PLAYER_INITIALIZED, setDuration, setPlayerReady, setWaitingForMetadata} from '#/data/store/slices/audioPlayer'
import {DOWNLOADS_SET_DOWNLOADED_EPISODES} from '#/data/store/slices/downloads'
import {setIsConnectedAndInternetReachable} from '#/data/store/slices/netInfo'
import {keyValue} from '#/platform/keyValue/keyValue'
import type {PlayerControlModule} from '#/platform/player/contract'
import {PlayerControl} from '#/platform/player/playerControl'
import {onLoad} from '#/playback/player/loading'
import {media} from '#/playback/player/media'
import {updatePosition} from '#/playback/player/progress/position'
import {handlePlaybackStateChange} from '#/playback/player/stateMachine'

// A fake server and a fake media element for tests with the real store.

/** `clockDrift` is how many seconds the phone was ahead when the tokens came. */
export const signIn = (username: string, clockDrift = 0) => updateCachedUserData({username, signInUserSession: {clockDrift, accessToken: {payload: {exp: 0}}}})

/** Clears the storage and the module state, and signs in Ann. */
export async function resetDevice() {
  await runSignOutHooks('forget', () => undefined as never)
  for (const key of await keyValue.keys()) await keyValue.remove(key)
  await signIn('ann')
}

/** Adds null for each field of the query that the record lacks, as a real server does. */
function withNulls(query: string, record: object): object {
  const fields = Object.fromEntries((query.match(/\w+/g) ?? []).map(name => [name, name === '__typename' ? 'Any' : null]))
  const addNulls = (value: unknown): unknown => {
    if (Array.isArray(value)) return value.map(addNulls)
    if (typeof value !== 'object' || value === null) return value
    return {...fields, ...Object.fromEntries(Object.entries(value).map(([name, inner]) => [name, addNulls(inner)]))}
  }
  return addNulls(record) as object
}

type Saved = {id: string; episodeID: string; percentageCompleted: number}
type Variables = {id: string; user?: string; episodeID: {eq: string}; updatedAt?: {ge: string}; input: {items: Saved[]}}

/** Has one show with three episodes of half an hour, a mix of them in another order, and the progress of all users. */
export function fakeServer() {
  const series = {id: 's', title: 'Harbour', seasonCount: 0}
  const episodes = ['a', 'b', 'c'].map((id, index): Episode => {
    const media = [{url: {url: `${id}.mp3`}}]
    return {id, title: id, series, seriesID: 's', media, mediaPlus: media, releaseDate: `2024-01-0${index + 1}`, duration: 1800, images: []}
  })
  const progress: Record<string, number> = {}
  const dates: Record<string, string> = {}
  const server = {
    episodes,
    /** Percentages by user and episode, such as "ann-a". */
    progress,
    /** When the progress was saved, by the same keys. 2024-02-01 by default. */
    dates,
    /** Episode and percentage of all saved progress, by request. */
    saves: [] as [string, number][][],
    /** Delays of the next responses, in order: milliseconds, or a promise to wait for. */
    delays: [] as (number | Promise<void>)[],
    isBroken: false,
    /** Ids of new episodes of the followed show */
    releases: [] as string[],
    /** Names of operations that fail */
    refused: [] as string[],
  }
  /** The history entries of a user, newest first. */
  const histories = ({user = 'ann', updatedAt}: Variables) =>
    Object.entries(progress)
      .filter(([id]) => id.startsWith(`${user}-`))
      .map(([id, percentageCompleted]) => {
        const episodeID = id.slice(user.length + 1)
        const episode = episodes.find(each => each.id === episodeID)
        return {id, episodeID, percentageCompleted, updatedAt: dates[id] ?? '2024-02-01T00:00:00.000Z', episode}
      })
      .filter(entry => !updatedAt || entry.updatedAt >= updatedAt.ge)
      .reverse()
      .sort((a, b) => b.updatedAt.localeCompare(a.updatedAt))
  const getEpisode = (variables: Variables) => {
    const episode = episodes.find(({id}) => id === variables.id)
    const items = histories(variables).flatMap(({episode: _, ...entry}) => (entry.episodeID === variables.id ? [entry] : []))
    return {getEpisode: episode ? {...episode, listeningHistory: {items}} : null}
  }
  const resolvers: Record<string, (variables: Variables) => object> = {
    GetEpisode: getEpisode,
    GetEpisodeForDownload: getEpisode,
    NewReleaseQuery: () => {
      const items = server.releases.map(id => ({episode: {...episodes.find(episode => episode.id === id), listeningHistory: {items: []}}}))
      return {favoritesByUser: {items: [{id: 'ann-s', series: {id: 's', episodeReleases: {items}}}]}}
    },
    AllEpisodesBySeries: () => ({episodesBySeries: {items: episodes}}),
    GetCuratedMix: () => ({getCuratedMix: {id: 'm', title: 'Sea air', curatedMixEpisodes: {items: [2, 0, 1].map(index => ({episode: episodes[index]}))}}}),
    ListeningHistoryByUser: variables => ({listeningHistoryByUser: {items: histories(variables)}}),
    ListeningHistoryByUserAndEpisodeMinimal: variables => ({
      listeningHistoryByUserAndEpisode: {items: histories(variables).filter(({episodeID}) => episodeID === variables.episodeID.eq)},
    }),
    SetListeningHistories: ({input}) => {
      const {items} = input
      for (const {id, percentageCompleted} of items) {
        progress[id] = percentageCompleted
        dates[id] = new Date().toISOString()
      }
      server.saves.push(items.map(({episodeID, percentageCompleted}) => [episodeID, percentageCompleted]))
      return {setListeningHistories: {items}}
    },
  }
  vi.stubGlobal('fetch', async (_url: string, {body}: {body: string}) => {
    const {operationName, query, variables} = JSON.parse(body)
    const delay = server.delays.shift() ?? 0
    await (typeof delay === 'number' ? new Promise(resolve => setTimeout(resolve, delay)) : delay)
    const resolve = resolvers[operationName]
    if (server.isBroken || server.refused.includes(operationName) || !resolve) throw new TypeError('Failed to fetch')
    return Response.json({data: withNulls(query, resolve(variables))})
  })
  return server
}

/** The real store with a fake player, which sends the same events as a media element. */
export function fakePlayer() {
  const store = legacy_createStore(rootReducer, undefined, applyMiddleware<AppDispatch>(thunk))
  const {dispatch, getState} = store
  const element = {source: null as string | null, isPlaying: false, position: 0, duration: 0, refusesNext: false, trackDelay: 0, metadataDelay: 2}
  const report = (state: 'play' | 'playing' | 'paused' | 'buffering' | 'playback-active-track-changed') => dispatch(handlePlaybackStateChange({state}))

  async function loadMetadata(source: string) {
    await new Promise(resolve => setTimeout(resolve, element.metadataDelay))
    if (element.source !== source) return
    element.duration = 1800
    dispatch(setDuration({duration: 1800}))
    if (!getState().audioPlayer.waitingForMetadata) return
    void dispatch(onLoad(dispatch(media()).loadMedia))
    dispatch(setWaitingForMetadata(false))
  }
  const pause = async () => {
    if (!element.isPlaying) return
    element.isPlaying = false
    void report('paused')
  }
  const control: Partial<PlayerControlModule> = {
    async createTrack({id, url, mime}) {
      await new Promise(resolve => setTimeout(resolve, element.trackDelay))
      if (!element.refusesNext) return {id, url, sources: [{type: mime}]}
      element.refusesNext = false
      throw new Error('Response code: 401')
    },
    load({track}) {
      Object.assign(element, {source: track.url, isPlaying: false, position: 0, duration: 0})
      void loadMetadata(track.url)
    },
    async reset() {
      Object.assign(element, {source: null, isPlaying: false, position: 0, duration: 0})
    },
    clearSource: () => undefined,
    async play() {
      if (element.isPlaying || element.source === null) return
      element.isPlaying = true
      void report('play')
      void report('playing')
    },
    pause,
    async seek({seekToTime}) {
      element.position = seekToTime
    },
    getProgress: () => ({position: element.position, duration: element.duration, buffered: element.duration}),
    getDuration: () => element.duration,
    getPlaybackSpeed: () => 1,
    setPlaybackSpeed: () => undefined,
    getPlayer: () => null,
    minimize: () => undefined,
  }
  Object.assign(PlayerControl, control)
  dispatch({type: AUDIOPLAYER_SET_PLAYER_INITIALIZED})
  dispatch(setPlayerReady(true))
  dispatch(setIsConnectedAndInternetReachable({isConnectedAndInternetReachable: true}))
  /** Plays the episode up to this second. */
  const playTo = (seconds: number) => {
    element.position = seconds
    dispatch(updatePosition({currentTime: seconds, by: 'play'}))
  }
  return {...store, element, report, playTo}
}

export const downloadsOf = (episodes: Episode[]) => {
  const downloadedEpisodes = episodes.map((episode): DownloadedEpisodeItem => {
    return {episodeData: {episode, downloadTime: 0, isAtmosTrack: false, isPenthera: true, isBrimolaPlus: false}}
  })
  return {type: DOWNLOADS_SET_DOWNLOADED_EPISODES, payload: {downloadedEpisodes}} as const
}
