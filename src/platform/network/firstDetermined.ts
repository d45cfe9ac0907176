import type {Off} from '../contract'
import type {Network, Report} from './contract'

const TIMEOUT_MS = 3000

/** Returns the first report that says whether the internet is reachable, or the latest report after three seconds. */
export async function firstDetermined(onReport: Network['onReport']): Promise<Report> {
  let latest: Report = {isConnected: true, isInternetReachable: null, type: 'unknown', details: null}
  let off: Off | undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  try {
    return await new Promise<Report>(resolve => {
      timer = setTimeout(() => resolve(latest), TIMEOUT_MS)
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
