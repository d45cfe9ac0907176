import {useEffect} from 'react'
import {transformRawCards} from '#/catalogue/contentCards/contentCards'
import {afterPaint} from '#/core/afterPaint'
import {trace} from '#/core/logger/logger'
import {CONTENT_CARDS_KEY} from '#/core/storage/keys'
import {getAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import {useUserId} from '#/data/session/currentUser'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {isOnline} from '#/data/store/selectors'
import {setContentCards} from '#/data/store/slices/brazeContentCards'
import {ifStillMounted} from '#/platform/async/staleResponses'
import {marketing} from '#/platform/marketing/marketing'

/** Loads the user's promotional cards into the store: first from the local cache, then from the marketing service. */
export function BrazeContentCardManager() {
  const dispatch = useAppDispatch()
  const userId = useUserId()
  const canFetch = useAppSelector(isOnline)
  const isKnown = useAppSelector(state => state.brazeContentCards.isKnown)

  useEffect(() => {
    if (!userId || isKnown) return
    const setCachedCards = (cards: unknown) => Array.isArray(cards) && dispatch(setContentCards(transformRawCards(cards).compendium))
    return ifStillMounted(getAsyncStorageItem(CONTENT_CARDS_KEY), setCachedCards)
  }, [dispatch, userId, isKnown])

  useEffect(() => {
    if (!userId || !canFetch) return
    let unsubscribe = () => {}
    const cancel = afterPaint(() => {
      // The service may still return the cards of the previous user.
      marketing.changeUser(userId)
      unsubscribe = marketing.onContentCards(cards => {
        const {numCards, compendium} = transformRawCards(cards)
        trace(`Loaded Braze content cards. Total: ${cards.length}, presentable: ${numCards}`)
        dispatch(setContentCards(compendium))
        void setAsyncStorageItem(CONTENT_CARDS_KEY, cards)
      })
      marketing.requestContentCardsRefresh()
    })
    return () => {
      cancel()
      unsubscribe()
    }
  }, [dispatch, userId, canFetch])

  return null
}
