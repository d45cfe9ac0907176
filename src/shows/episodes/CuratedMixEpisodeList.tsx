import type {CuratedMix} from '#/data/content/records'
import {getCuratedMix} from '#/data/graphql/documents/content'
import {EpisodeList, type ListPlace} from './EpisodeList'
import {readCuratedMix} from './pages'

type CuratedMixEpisodeListProps = ListPlace & {fallbackSeriesImage?: string | null; selectedCuratedMix?: CuratedMix}

/** The episodes of a playlist, in its own order. */
export const CuratedMixEpisodeList = ({fallbackSeriesImage, selectedCuratedMix, ...place}: CuratedMixEpisodeListProps) => (
  <EpisodeList
    {...place}
    key={selectedCuratedMix?.id}
    isCuratedMix
    selectedSeason={selectedCuratedMix}
    fallbackEpisodeImage={fallbackSeriesImage}
    query={getCuratedMix}
    queryVariables={{curatedMixID: selectedCuratedMix?.id}}
    skipQuery={!selectedCuratedMix?.id}
    queryParseFunction={readCuratedMix}
    testIdSuffix="curated-mix"
  />
)
