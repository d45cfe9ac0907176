import type {Off} from '../contract'

export type Consent = {
  start(storageLocation: string, domainId: string, language: string, parameters: object, showBanner: boolean): Promise<{status: boolean}>
  getStatus(serviceId: string): Promise<number> // 0: refused, 1: allowed, also before any choice
  setBroadcastIds(ids: string[]): void
  onChange(serviceId: string, cb: (id: string, status: number) => void): Off
  showBanner(): void
}
