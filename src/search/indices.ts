import type {BrimolaConfig} from '#/core/config/defaults'
import type {AppModeState} from '#/data/store/slices/appMode'
import type {SearchIndices} from './client'

// Chooses the search indices. The mode applies here even while app modes are disabled.

type Mode = AppModeState['mode']

/** The indices configured for the mode, without a fallback for missing ones. Modes without a configuration use the default indices. */
export function chooseSearchIndices(algolia: Partial<BrimolaConfig['algolia']> = {}, mode: Mode): SearchIndices {
  const modeIndices = algolia.modeIndices?.[mode]
  const getIndex = (name: 'series_index' | 'season_index' | 'episode_index' | 'curatedmix_index') =>
    modeIndices ? modeIndices[name] : algolia[name] || algolia.default_index
  return {series: getIndex('series_index'), season: getIndex('season_index'), episode: getIndex('episode_index'), curatedmix: getIndex('curatedmix_index')}
}

type Autocomplete = Partial<BrimolaConfig['autocomplete']>

export const chooseSuggestionIndex = (autocomplete: Autocomplete = {}, mode: Mode): string => autocomplete.modeIndices?.[mode] ?? autocomplete.default ?? ''

/** Kids mode has no suggestions, because they are searches of other users. */
export const areSuggestionsOff = ({disabled}: Autocomplete = {}, {enabled, mode}: AppModeState): boolean => enabled && Boolean(mode && disabled?.includes(mode))
