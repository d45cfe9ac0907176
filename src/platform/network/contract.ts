import type {Off} from '../contract'

export type ConnectionType = 'wifi' | 'cellular' | 'none' | 'other' | 'unknown'
/** The connection as the device reports it. */
export type Connection = {
  /** Null while the system doesn't know yet. */
  isConnected: boolean | null
  type: ConnectionType
  details: {isConnectionExpensive?: boolean; cellularGeneration?: string | null} | null
}
export type Report = Omit<Connection, 'isConnected'> & {
  isConnected: boolean
  isInternetReachable: boolean | null
}

export type Network = {
  /** Our own URLs, tried in this order: the internet counts as reachable while any of them responds. */
  configure(o: {addresses: string[]}): void
  fetchState(): Promise<Report> // waits up to 3 s until reachability is known
  onReport(cb: (report: Report) => void): Off // also calls back with the current report
  refresh(): void
  /** Checks now whether any of our URLs responds, whatever the last report says. */
  reach(): Promise<boolean>
  ping(address: string, timeoutMs: number): Promise<number> // ms; rejects on a timeout
}

export type DeviceConnection = {
  /** Calls back with the current connection, and on each change. */
  watch(cb: (connection: Connection) => void): Off
  refresh(): void
  /** Shows the report in the devices panel. */
  show(report: Report): void
}
