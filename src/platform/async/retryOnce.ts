import {timer} from '../timer/timer'

const RETRY_AFTER_MS = 100

/** For reading the system's stores, which fail now and then. A user whose record can't be read would have to sign in, or would lose unsaved progress. */
export const retryOnce = <Result>(read: () => Promise<Result>): Promise<Result> => read().catch(() => timer.wait(RETRY_AFTER_MS).then(read))
