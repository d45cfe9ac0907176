import type {CastClient, MediaStatus, ReceiverWatcher} from '#/platform/cast/contract'

type Playback = {episode: string | null; mark?: string; user?: string; state: MediaStatus['playerState']; position: number}
type Request = {mediaInfo: {contentId: string; customData: {mark: string}}; autoplay: boolean; startTime: number}

/** A cast receiver that several phones can control, each with its own client. All episodes are 1800 seconds long. */
export function fakeReceiver() {
  const has = {episode: null, state: 'playing', position: 0, refuses: false, delay: 0} as Playback & {refuses: boolean; delay: number}
  const watchers = new Set<ReceiverWatcher>()
  /** Since when it plays without any phone. By the steady clock, because each phone may have another time. */
  let aloneSince: number | null = null
  const travel = () => new Promise(resolve => setTimeout(resolve, has.delay))
  function status(idleReason?: 'finished'): MediaStatus | null {
    const {episode: id, mark, state, position: streamPosition} = has
    if (!id) return null
    const mediaInfo = {contentId: id, streamDuration: 1800, customData: {id, mark}}
    const playbackRate = state === 'paused' ? 0 : 1
    return {playerState: idleReason ? 'idle' : state, idleReason, streamPosition, playbackRate, reportedAt: performance.now(), mediaInfo}
  }
  const report = (idleReason?: 'finished') => {
    for (const {onStatus} of [...watchers]) onStatus(status(idleReason))
  }
  /** A new episode without a mark is someone else's. */
  const update = (change: Partial<typeof has>) => {
    if (change.state || 'episode' in change) aloneSince = null
    Object.assign(has, 'episode' in change && {mark: undefined, user: undefined}, change)
    report()
  }
  /** `user` is whose phone it is. */
  function connect(user?: string): CastClient {
    const own = new Set<ReceiverWatcher>()
    async function command(change: Partial<typeof has>) {
      await travel()
      if (own.size === 0) throw new Error('No session')
      if (!has.episode) throw Object.assign(new Error(), {code: 'No media session is available'})
      update(change)
    }
    return {
      watch(watcher) {
        aloneSince = null
        for (const set of [own, watchers]) set.add(watcher)
        return () => {
          for (const set of [own, watchers]) set.delete(watcher)
        }
      },
      async getMediaStatus() {
        await travel()
        if (own.size === 0) throw new Error('No session')
        // The SDK reports an answer first, and then resolves.
        for (const {onStatus} of own) onStatus(status())
        return status()
      },
      async loadMedia(request) {
        const {mediaInfo, autoplay, startTime} = request as Request
        await travel()
        if (own.size === 0) throw new Error('No session')
        if (has.refuses) throw new Error('Not today')
        const {contentId: episode, customData} = mediaInfo
        update({episode, mark: customData.mark, user, state: 'loading', position: startTime})
        update({state: autoplay ? 'playing' : 'paused'})
      },
      play: () => command({state: 'playing'}),
      pause: () => command({state: 'paused'}),
      seek: ({position}) => command({position}),
      setPlaybackRate: async () => undefined,
    }
  }
  return {
    has,
    connect,
    update,
    /** Called with the seconds that it has played without any phone. */
    onPlayedAlone: (_seconds: number) => {},
    /** Call after a phone has disconnected. */
    leave() {
      if (watchers.size === 0 && has.episode && has.state === 'playing') aloneSince = performance.now()
    },
    /** Call before anyone uses or looks at it: it has played on meanwhile. */
    catchUp() {
      if (aloneSince === null) return
      const seconds = Math.min((performance.now() - aloneSince) / 1000, 1800 - has.position)
      aloneSince = performance.now()
      has.position += seconds
      this.onPlayedAlone(seconds)
      if (has.position < 1800) return
      aloneSince = null
      this.finish()
    },
    playTo(position: number) {
      has.position = position
      for (const {onPosition} of [...watchers]) onPosition(position)
    },
    /** Ends the episode. A receiver then has none. */
    finish() {
      report('finished')
      has.episode = null
    },
  }
}
