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

/** Keeps the listener's promotional cards as the marketing service last told them, at first in an earlier run. */
export function BrazeContentCardManager() {
  const dispatch = useAppDispatch()
  const userId = useUserId()
  const canAsk = useAppSelector(isOnline)
  const isKnown = useAppSelector(state => state.brazeContentCards.isKnown)

  useEffect(() => {
    if (!userId || isKnown) return
    const take = (cards: unknown) => Array.isArray(cards) && dispatch(setContentCards(transformRawCards(cards).compendium))
    return ifStillMounted(getAsyncStorageItem(CONTENT_CARDS_KEY), take)
  }, [dispatch, userId, isKnown])

  useEffect(() => {
    if (!userId || !canAsk) return
    let stopFollowing = () => {}
    const takeBack = afterPaint(() => {
      // The service may still know a former listener, whose cards they are.
      marketing.changeUser(userId)
      stopFollowing = marketing.onContentCards(cards => {
        const {numCards, compendium} = transformRawCards(cards)
        trace(`Loaded Braze content cards. Total: ${cards.length}, presentable: ${numCards}`)
        dispatch(setContentCards(compendium))
        void setAsyncStorageItem(CONTENT_CARDS_KEY, cards)
      })
      marketing.requestContentCardsRefresh()
    })
    return () => {
      takeBack()
      stopFollowing()
    }
  }, [dispatch, userId, canAsk])

  return null
}
