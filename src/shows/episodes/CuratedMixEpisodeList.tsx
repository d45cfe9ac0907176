import {useCallback} from 'react'
import {suitsMode} from '#/data/content/appMode'
import type {CuratedMix} from '#/data/content/records'
import {getCuratedMix} from '#/data/graphql/documents/content'
import {useUserId} from '#/data/session/currentUser'
import {useAppSelector} from '#/data/store/hooks'
import {EpisodeList, type ListPlace} from './EpisodeList'
import {readCuratedMix} from './pages'

type CuratedMixEpisodeListProps = ListPlace & {fallbackSeriesImage?: string | null; selectedCuratedMix?: CuratedMix}

/** The episodes of a playlist, in its own order. Children do not see those of shows for others, which may stand beside theirs. */
export function CuratedMixEpisodeList({fallbackSeriesImage, selectedCuratedMix, ...place}: CuratedMixEpisodeListProps) {
  const user = useUserId()
  const appMode = useAppSelector(state => state.appMode)
  const read = useCallback(
    (answer: Parameters<typeof readCuratedMix>[0]) => readCuratedMix(answer)?.filter(({series}) => suitsMode(appMode, series)),
    [appMode],
  )
  return (
    <EpisodeList
      {...place}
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
