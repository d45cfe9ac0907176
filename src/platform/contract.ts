/** Unsubscribes a callback. */
export type Off = () => void

/** Our event collector and the services beside it. Without a URL all of them are disabled. */
export type Services = {
  configure(o: {url: string}): void
  device(): Promise<string>
  setUser(id: string | null): void
  record(service: string, kind: string, name: string, properties?: object): void
  flush(): Promise<void>
  get<T>(path: string): Promise<T | null>
  post<T>(path: string, body: object): Promise<T | null>
  onChange(what: 'cards' | 'flags' | 'consent', cb: (value: unknown) => void): Off // only where the platform supports EventSource
}
