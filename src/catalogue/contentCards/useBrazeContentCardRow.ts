import {useMemo} from 'react'
import {useFontScale} from '#/core/hooks/useFontScale'
import {useAppSelector} from '#/data/store/hooks'
import {PurchasePlatform} from '#/data/store/slices/brazeContentCards'
import {type CardFilter, type CardRow, filterCards} from './contentCards'

/** The promotional cards of a screen, as one row. Use `skip` while the show or episode is still loading. */
export function useBrazeContentCardRow({screen, row, showId, episodeId}: CardFilter, {skip = false} = {}): CardRow {
  const cards = useAppSelector(state => state.brazeContentCards.contentCards[screen])
  const {enabled, mode} = useAppSelector(state => state.appMode)
  const fontScale = useFontScale()
  return useMemo(() => {
    // The user record does not say where a subscription was bought, so all users get the cards for free users.
    const audience = {mode: (enabled && mode) || undefined, purchasePlatform: PurchasePlatform.FREE, fontScale}
    return filterCards(skip ? [] : cards, {row, showId, episodeId}, audience)
  }, [cards, enabled, mode, fontScale, row, showId, episodeId, skip])
}
