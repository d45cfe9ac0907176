import {useMemo} from 'react'
import {shallowEqual} from 'react-redux'
import {isKidsMode} from '#/data/content/appMode'
import {useAppSelector} from '#/data/store/hooks'
import {getProgress} from '#/data/store/selectors'
import {appStore} from '#/data/store/store'
import {useIsEntitled} from '#/data/store/useIsEntitled'
import type {CarItem} from './items'
import {listDownloads} from './listFetching'

/** Also works offline. */
export function useDownloadItems(): CarItem[] {
  const downloads = useAppSelector(state => state.downloads.downloadedEpisodes)
  const isForKids = useAppSelector(state => isKidsMode(state.appMode))
  const isEntitled = useIsEntitled()
  const progress = useAppSelector(state => state.downloads.downloadedEpisodes.map(({episodeData}) => getProgress(state, episodeData.episode)), shallowEqual)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the list is read from the store, and these values determine it
  return useMemo(() => listDownloads(appStore.getState()), [downloads, isForKids, isEntitled, progress])
}
