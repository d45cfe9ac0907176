import type {Off} from '../contract'
import type {Network, Report} from './contract'

const PATIENCE_MS = 3000

/** The first report that knows whether the internet is reachable, or after three seconds the best there is. */
export async function firstDetermined(onReport: Network['onReport']): Promise<Report> {
  let latest: Report = {isConnected: true, isInternetReachable: null, type: 'unknown', details: null}
  let off: Off | undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  try {
    return await new Promise<Report>(resolve => {
      timer = setTimeout(() => resolve(latest), PATIENCE_MS)
      off = onReport(report => {
        latest = report
        if (report.isInternetReachable !== null) resolve(report)
      })
    })
  } finally {
    clearTimeout(timer)
    off?.()
  }
}
