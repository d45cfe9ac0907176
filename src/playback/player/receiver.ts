import type {ChromecastAPI} from '#/car/cast/contexts'
import type {RootState} from '#/data/store/rootReducer'

let announced: ChromecastAPI | null = null

/** The cast session hands its commands over once. They are used while `connected` of the `chromecast` slice is true. */
export const announceReceiver = (commands: ChromecastAPI) => {
  announced = commands
}

export const getConnectedReceiver = ({chromecast}: RootState): ChromecastAPI | null => (chromecast.connected ? announced : null)
