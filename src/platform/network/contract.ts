import type {Off} from '../contract'

export type ConnectionType = 'wifi' | 'cellular' | 'none' | 'other' | 'unknown'
export type Report = {
  isConnected: boolean
  isInternetReachable: boolean | null
  type: ConnectionType
  details: {isConnectionExpensive?: boolean; cellularGeneration?: string | null} | null
}

export type Network = {
  configure(o: {reachabilityUrl: string}): void
  fetchState(): Promise<Report> // waits up to 3 s until reachability is known
  onReport(cb: (report: Report) => void): Off // a new listener is told at once
  refresh(): void
  ping(address: string, timeoutMs: number): Promise<number> // ms; rejects on time-out
}
