import {useMemo} from 'react'
import {useFontScale} from '#/core/hooks/useFontScale'
import {useAppSelector} from '#/data/store/hooks'
import {PurchasePlatform} from '#/data/store/slices/brazeContentCards'
import {type CardFilter, type CardRow, filterCards} from './contentCards'

/** The promotional cards for a place, as one row. `skip`: what is on view there is not known yet. */
export function useBrazeContentCardRow({screen, row, showId, episodeId}: CardFilter, {skip = false} = {}): CardRow {
  const placed = useAppSelector(state => state.brazeContentCards.contentCards[screen])
  const {enabled, mode} = useAppSelector(state => state.appMode)
  const fontScale = useFontScale()
  return useMemo(() => {
    // The listener's record does not tell where a subscription was taken: they get what is for everybody and for free listeners.
    const audience = {mode: (enabled && mode) || undefined, purchasePlatform: PurchasePlatform.FREE, fontScale}
    return filterCards(skip ? [] : placed, {row, showId, episodeId}, audience)
  }, [placed, enabled, mode, fontScale, row, showId, episodeId, skip])
}
