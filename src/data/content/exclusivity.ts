import type {Series} from './records'

/** The configured texts; a missing or empty one leaves it to the built-in text. */
export type PromoBadgeConfig = {exclusive?: string; exclusive_seasons?: string; exclusive_early_access?: string; exclusive_bonus_episodes?: string}

// In order of precedence.
const PROMOTIONS = [
  ['exclusive', 'exclusive', 'Exclusive Show'],
  ['exclusiveSeasons', 'exclusive_seasons', 'Exclusive Episodes'],
  ['exclusiveEarlyAccessEpisodes', 'exclusive_early_access', 'New Episodes First'],
  ['exclusiveBonusEpisodes', 'exclusive_bonus_episodes', 'Bonus Exclusives'],
] as const

/** What the plus tier adds to a show, as its promotional text. */
export function getSeriesDescription({series, promoBadgeConfig}: {series?: Partial<Series> | null; promoBadgeConfig?: PromoBadgeConfig | null}) {
  const promotion = PROMOTIONS.find(([flag]) => series?.[flag])
  return promotion && (promoBadgeConfig?.[promotion[1]] || promotion[2])
}
