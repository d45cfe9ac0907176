import type {BrimolaConfig} from '#/core/config/defaults'
import type {AppModeState} from '#/data/store/slices/appMode'
import type {SearchIndices} from './client'

// Which indices are asked. The mode counts here also while app modes are switched off.

type Mode = AppModeState['mode']

/** The mode's own indices, as they stand, or the ordinary ones. */
export function chooseSearchIndices(algolia: Partial<BrimolaConfig['algolia']> = {}, mode: Mode): SearchIndices {
  const ofMode = algolia.modeIndices?.[mode]
  const named = (name: 'series_index' | 'season_index' | 'episode_index' | 'curatedmix_index') =>
    ofMode ? ofMode[name] : algolia[name] || algolia.default_index
  return {series: named('series_index'), season: named('season_index'), episode: named('episode_index'), curatedmix: named('curatedmix_index')}
}

type Autocomplete = Partial<BrimolaConfig['autocomplete']>

export const chooseSuggestionIndex = (autocomplete: Autocomplete = {}, mode: Mode): string => autocomplete.modeIndices?.[mode] ?? autocomplete.default ?? ''

/** Children get no suggestions: they are what other people have searched for. */
export const areSuggestionsOff = ({disabled}: Autocomplete = {}, {enabled, mode}: AppModeState): boolean => enabled && Boolean(mode && disabled?.includes(mode))
