import {useIsFocused} from '@react-navigation/native'
import {useEffect, useEffectEvent, useMemo, useRef, useState} from 'react'
import {CONTENT_CARD_PLACEMENT, spliceCardsIntoCollections, splitIntoRows, takeWithoutPushing} from '#/catalogue/contentCards/contentCards'
import {useBrazeContentCardRow} from '#/catalogue/contentCards/useBrazeContentCardRow'
import {useFontScale} from '#/core/hooks/useFontScale'
import type {ScreenContentCollection} from '#/data/content/records'
import {useAppSelector} from '#/data/store/hooks'

const homeCards = {screen: CONTENT_CARD_PLACEMENT.HOME}
/** How long the first Home after a sign-in waits for the marketing service. Later ones have the cards of the last run. */
const PATIENCE_MS = 1000
/** Of the list, in percent: a row that shows less is behind the tab bar. */
const viewabilityConfig = {viewAreaCoveragePercentThreshold: 5}
const NONE: ScreenContentCollection[] = []

/**
 * The rows of a home page with the promoted cards among them. Cards that come later must not push away what the user looks at: below that
 * they are shown at once, elsewhere when Home has been out of sight. `list` is for the list that renders the rows.
 */
export function usePromotedRows(rows: ScreenContentCollection[]) {
  const {cards} = useBrazeContentCardRow(homeCards)
  const fontScale = useFontScale()
  const isKnown = useAppSelector(state => state.brazeContentCards.isKnown)
  const [hasWaited, setHasWaited] = useState(false)
  const isWaiting = rows.length > 0 && !isKnown && !hasWaited
  useEffect(() => {
    if (!isWaiting) return
    const timer = setTimeout(() => setHasWaited(true), PATIENCE_MS)
    return () => clearTimeout(timer)
  }, [isWaiting])

  const isFocused = useIsFocused()
  const isCovered = useAppSelector(({audioPlayer, screen}) => audioPlayer.playerVisible || screen.appState !== 'active')
  const isInView = isFocused && !isCovered && rows.length > 0 && !isWaiting
  const view = useAppSelector(({wordmark, appMode}) => `${wordmark.selectedWordmark?.value} ${appMode.mode} ${isInView}`)
  const [shown, setShown] = useState({view, cards})
  if (shown.view !== view || (!isInView && shown.cards !== cards)) setShown({view, cards})

  const lastOrder = useRef(Number.POSITIVE_INFINITY)
  const takeLate = useEffectEvent(() => {
    if (shown.cards !== cards) setShown({view, cards: takeWithoutPushing({shown: shown.cards, latest: cards, lastInView: lastOrder.current, fontScale})})
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies(cards): they are what comes late
  useEffect(() => {
    if (isInView) takeLate()
  }, [cards, isInView])

  const [list] = useState({
    viewabilityConfig,
    onViewableItemsChanged({viewableItems}: {viewableItems: {item: ScreenContentCollection}[]}) {
      lastOrder.current = viewableItems.at(-1)?.item.order ?? Number.POSITIVE_INFINITY
    },
  })
  const shownRows = useMemo(
    // A page that the server knows no rows for is empty, whatever is promoted.
    () => (rows.length > 0 && !isWaiting ? spliceCardsIntoCollections(splitIntoRows(shown.cards, fontScale), rows) : NONE),
    [shown.cards, fontScale, rows, isWaiting],
  )
  return {shownRows, list}
}
