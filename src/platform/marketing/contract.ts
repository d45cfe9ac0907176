import type {Off} from '../contract'

export type Flag = {id: string; enabled: boolean}

export type Marketing = {
  changeUser(id: string): void
  enable(): void
  disable(): void
  logCustomEvent(name: string, properties: object): void
  getAllFeatureFlags(): Promise<Flag[]>
  onFeatureFlags(cb: (flags: Flag[]) => void): Off
  logFeatureFlagImpression(id: string): void
  requestContentCardsRefresh(): void
  onContentCards(cb: (cards: object[]) => void): Off
  logContentCardImpression(id: string): void
  logContentCardClicked(id: string): void
  logContentCardDismissed(id: string): void
}
