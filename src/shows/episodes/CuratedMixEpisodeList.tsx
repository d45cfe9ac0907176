import {useCallback} from 'react'
import {suitsMode} from '#/data/content/appMode'
import type {CuratedMix} from '#/data/content/records'
import {getCuratedMix} from '#/data/graphql/documents/content'
import {useUserId} from '#/data/session/currentUser'
import {useAppSelector} from '#/data/store/hooks'
import {EpisodeList, type SharedListProps} from './EpisodeList'
import {readCuratedMix} from './pages'

type CuratedMixEpisodeListProps = SharedListProps & {fallbackSeriesImage?: string | null; selectedCuratedMix?: CuratedMix}

/** The episodes of a playlist, in its own order. Kids mode hides episodes of shows that are not for kids. */
export function CuratedMixEpisodeList({fallbackSeriesImage, selectedCuratedMix, ...listProps}: CuratedMixEpisodeListProps) {
  const user = useUserId()
  const appMode = useAppSelector(state => state.appMode)
  const read = useCallback(
    (response: Parameters<typeof readCuratedMix>[0]) => readCuratedMix(response)?.filter(({series}) => suitsMode(appMode, series)),
    [appMode],
  )
  return (
    <EpisodeList
      {...listProps}
      key={selectedCuratedMix?.id}
      isCuratedMix
      selectedSeason={selectedCuratedMix}
      fallbackEpisodeImage={fallbackSeriesImage}
      query={getCuratedMix}
      queryVariables={{curatedMixID: selectedCuratedMix?.id, user}}
      skipQuery={!selectedCuratedMix?.id}
      queryParseFunction={read}
      testIdSuffix="curated-mix"
    />
  )
}
