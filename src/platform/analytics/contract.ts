export type AnalyticsEvent = {idfv?: string; adid?: string; device_id?: string}
export type Plugin = {name: string; type: 'enrichment'; setup(): Promise<void>; execute(event: AnalyticsEvent): Promise<object>}

export type Analytics = {
  add(plugin: Plugin): Promise<void>
  init(key: string, userId: string | null, o: {trackingOptions: {appSetId: boolean; idfv: boolean}}): Promise<void>
  track(name: string, properties: Record<string, string>): void
  identify(values: Record<string, unknown>): Promise<unknown>
  setUserId(id: string | null): void
  getDeviceId(): string | undefined
  setDeviceId(id: string): void
  setOptOut(out: boolean): void
}
