import {promoBadge as builtIn} from '#/core/config/texts'
import type {Series} from './records'

/** The configured texts; a missing or empty one leaves it to the built-in text. */
export type PromoBadgeConfig = Partial<typeof builtIn>

// In order of precedence: the show's flag, and its text.
const PROMOTIONS = [
  ['exclusive', 'exclusive'],
  ['exclusiveSeasons', 'exclusive_seasons'],
  ['exclusiveEarlyAccessEpisodes', 'exclusive_early_access'],
  ['exclusiveBonusEpisodes', 'exclusive_bonus_episodes'],
] as const

/** What the plus tier adds to a show, as its promotional text. */
export function getSeriesDescription({series, promoBadgeConfig}: {series?: Partial<Series> | null; promoBadgeConfig?: PromoBadgeConfig | null}) {
  const text = PROMOTIONS.find(([flag]) => series?.[flag])?.[1]
  return text && (promoBadgeConfig?.[text] || builtIn[text])
}
