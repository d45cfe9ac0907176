import type {Cast} from './contract'

/** No cast kit is installed: there is never a receiver. */
export const cast: Cast = {
  sessionManager: () => null,
  useDevice: () => null,
  useClient: () => null,
  useMediaStatus: () => null,
  useStreamPosition: () => null,
  updateNowPlaying: () => undefined,
}
