import {useEffect} from 'react'
import {afterPaint} from '#/core/afterPaint'
import {trace} from '#/core/logger/logger'
import {useUserId} from '#/data/session/currentUser'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {isOnline} from '#/data/store/selectors'
import {setContentCards} from '#/data/store/slices/brazeContentCards'
import {transformRawCards} from '#/design/catalogue/content_cards/contentCards'
import {marketing} from '#/platform/marketing/marketing'

/** Keeps the listener's promotional cards as the marketing service last told them. */
export function BrazeContentCardManager() {
  const dispatch = useAppDispatch()
  const userId = useUserId()
  const canAsk = useAppSelector(isOnline)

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
