import type {Off} from '../contract'

export type ConnectionType = 'wifi' | 'cellular' | 'none' | 'other' | 'unknown'
/** What the device itself knows of its network. */
export type Connection = {
  /** Null while the system has not decided. */
  isConnected: boolean | null
  type: ConnectionType
  details: {isConnectionExpensive?: boolean; cellularGeneration?: string | null} | null
}
export type Report = Omit<Connection, 'isConnected'> & {
  isConnected: boolean
  isInternetReachable: boolean | null
}

export type Network = {
  /** Our own addresses: the internet counts as reachable while any of them answers. They are asked in this order. */
  configure(o: {addresses: string[]}): void
  fetchState(): Promise<Report> // waits up to 3 s until reachability is known
  onReport(cb: (report: Report) => void): Off // a new listener is told at once
  refresh(): void
  /** Whether any of our addresses answers now, whatever the last report says. */
  reach(): Promise<boolean>
  ping(address: string, timeoutMs: number): Promise<number> // ms; rejects on time-out
}

export type DeviceConnection = {
  /** Calls back with the present connection, and with each change. */
  watch(cb: (connection: Connection) => void): Off
  refresh(): void
  /** For whoever looks at a simulated device. */
  show(report: Report): void
}
