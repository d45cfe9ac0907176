import {promoBadge as builtIn} from '#/core/config/texts'
import type {Series} from './records'

/** Texts from the configuration. A missing or empty one falls back to the default. */
export type PromoBadgeConfig = Partial<typeof builtIn>

// The show's flag and the key of its text, in order of precedence.
const PROMOTIONS = [
  ['exclusive', 'exclusive'],
  ['exclusiveSeasons', 'exclusive_seasons'],
  ['exclusiveEarlyAccessEpisodes', 'exclusive_early_access'],
  ['exclusiveBonusEpisodes', 'exclusive_bonus_episodes'],
] as const

/** The promotional text for what the plus tier adds to a show. */
export function getSeriesDescription({series, promoBadgeConfig}: {series?: Partial<Series> | null; promoBadgeConfig?: PromoBadgeConfig | null}) {
  const text = PROMOTIONS.find(([flag]) => series?.[flag])?.[1]
  return text && (promoBadgeConfig?.[text] || builtIn[text])
}
