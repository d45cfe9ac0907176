import type {RootState} from '#/data/store/rootReducer'
import type {ReceiverCommands} from './contexts'

let announced: ReceiverCommands | null = null

/** Called once by `CastManager`. The commands are used while `connected` of the `chromecast` slice is true. */
export const announceReceiver = (commands: ReceiverCommands) => {
  announced = commands
}

export const connectedReceiver = ({chromecast}: Pick<RootState, 'chromecast'>): ReceiverCommands | null => (chromecast.connected ? announced : null)
