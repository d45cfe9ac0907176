import type {CastClient, MediaStatus} from '#/platform/cast/contract'

/** What the cast SDK reports to a connected phone. */
type Watcher = {onStatus: (status: MediaStatus | null) => void; onPosition: (position: number) => void}

/** A cast receiver that several phones can control. All episodes are 1800 seconds long. */
export function fakeReceiver() {
  const has = {episode: null as string | null, state: 'playing' as MediaStatus['playerState'], position: 0, refuses: false, delay: 0}
  const watchers = new Set<Watcher>()
  function status(idleReason?: 'finished'): MediaStatus | null {
    const {episode: id, state, position: streamPosition} = has
    if (!id) return null
    return {playerState: idleReason ? 'idle' : state, idleReason, streamPosition, mediaInfo: {contentId: id, streamDuration: 1800, customData: {id}}}
  }
  const update = (change: Partial<typeof has>) => {
    Object.assign(has, change)
    for (const {onStatus} of watchers) onStatus(status())
  }
  const client: CastClient = {
    getMediaStatus: async () => status(),
    async loadMedia(request) {
      const {mediaInfo, autoplay, startTime} = request as {mediaInfo: {contentId: string}; autoplay: boolean; startTime: number}
      await new Promise(resolve => setTimeout(resolve, has.delay))
      if (has.refuses) throw new Error('Not today')
      update({episode: mediaInfo.contentId, state: autoplay ? 'playing' : 'paused', position: startTime})
    },
    play: async () => update({state: 'playing'}),
    pause: async () => update({state: 'paused'}),
    async seek({position}) {
      if (!has.episode) throw Object.assign(new Error(), {code: 'No media session is available'})
      update({position})
    },
    setPlaybackRate: async () => undefined,
  }
  return {
    has,
    watchers,
    client,
    update,
    playTo(position: number) {
      has.position = position
      for (const {onPosition} of watchers) onPosition(position)
    },
    finish() {
      for (const {onStatus} of watchers) onStatus(status('finished'))
    },
  }
}
