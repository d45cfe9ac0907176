import type {ChromecastAPI} from '#/car/cast/contexts'
import type {RootState} from '#/data/store/rootReducer'

let announced: ChromecastAPI | null = null

/** The cast session hands its commands over once. They are used while `connected` of the `chromecast` slice is true. */
export const announceReceiver = (commands: ChromecastAPI) => {
  announced = commands
}

/** What the receiver plays or holds in a pause. An episode that has ended is gone from it, and other applications' media are none. */
export function getReceiversEpisodeID({chromecast}: Pick<RootState, 'chromecast'>): string | null {
  const {mediaStatus} = chromecast
  return mediaStatus && mediaStatus.playerState !== 'idle' ? (mediaStatus.mediaInfo?.customData?.id ?? null) : null
}

export const getConnectedReceiver = ({chromecast}: RootState): ChromecastAPI | null => (chromecast.connected ? announced : null)
