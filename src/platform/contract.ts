/** Removes the listener that was added. */
export type Off = () => void

/** The collector and its neighbours. Without an address everything is off. */
export type Services = {
  configure(o: {url: string}): void
  device(): Promise<string>
  setUser(id: string | null): void
  record(service: string, kind: string, name: string, properties?: object): void
  flush(): Promise<void>
  get<T>(path: string): Promise<T | null>
  post<T>(path: string, body: object): Promise<T | null>
  onChange(what: 'cards' | 'flags' | 'consent', cb: (value: unknown) => void): Off // where the platform has EventSource
}
