import type {BrimolaConfig} from '#/core/config/defaults'

type ErrorConditions = {
  /** The show or its list could not be loaded. */
  technicalDifficultiesError: boolean
  /** There are episodes, but the filter hides them all. */
  allEpisodesHidden: boolean
  /** This season has no episodes, but others do. */
  emptySeason: boolean
  noFullEpisodesYesExtras: boolean
  noFullEpisodesNoExtras: boolean
}

/** The message for an empty list. */
export function getErrorMessage(messages: BrimolaConfig['error_messages'] | undefined, conditions: ErrorConditions) {
  const showErrorMessage = Object.values(conditions).some(Boolean)
  if (!showErrorMessage) return {showErrorMessage, errorTitle: '', errorText: ''}
  const {technicalDifficultiesError, allEpisodesHidden, emptySeason, noFullEpisodesYesExtras} = conditions
  const errorTitle = technicalDifficultiesError || allEpisodesHidden ? messages?.show_no_episodes_found : messages?.show_episodes_coming_soon
  let errorText: string | undefined
  if (technicalDifficultiesError) errorText = messages?.show_episode_fetch_failed
  else if (emptySeason) errorText = messages?.show_other_seasons_available
  else if (noFullEpisodesYesExtras) errorText = messages?.show_no_full_episodes_found
  else if (allEpisodesHidden) errorText = messages?.show_change_sort_filter
  return {showErrorMessage, errorTitle: errorTitle ?? '', errorText: errorText ?? ''}
}
