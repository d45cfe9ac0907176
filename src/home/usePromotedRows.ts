import {useIsFocused} from '@react-navigation/native'
import {useEffect, useEffectEvent, useMemo, useRef, useState} from 'react'
import {CONTENT_CARD_PLACEMENT, spliceCardsIntoCollections, splitIntoRows, takeWithoutPushing} from '#/catalogue/contentCards/contentCards'
import {useBrazeContentCardRow} from '#/catalogue/contentCards/useBrazeContentCardRow'
import {useFontScale} from '#/core/hooks/useFontScale'
import type {ScreenContentCollection} from '#/data/content/records'
import {useAppSelector} from '#/data/store/hooks'

const homeCards = {screen: CONTENT_CARD_PLACEMENT.HOME}
/** How long Home waits for the marketing service after the first sign-in. Later the cards are cached. */
const CARDS_TIMEOUT_MS = 1000
/** Per cent of the list. A row that covers less is behind the tab bar. */
const viewabilityConfig = {viewAreaCoveragePercentThreshold: 5}
const NO_ROWS: ScreenContentCollection[] = []

/**
 * Merges the promotional cards into the rows of a home page. Cards that load late must not shift the visible rows: those below are added
 * at once, the others while Home is not visible. `list` has props for the `FlatList` that renders the rows.
 */
export function usePromotedRows(rows: ScreenContentCollection[]) {
  const {cards} = useBrazeContentCardRow(homeCards)
  const fontScale = useFontScale()
  const isKnown = useAppSelector(state => state.brazeContentCards.isKnown)
  const [hasTimedOut, setHasTimedOut] = useState(false)
  const isWaiting = rows.length > 0 && !isKnown && !hasTimedOut
  useEffect(() => {
    if (!isWaiting) return
    const timer = setTimeout(() => setHasTimedOut(true), CARDS_TIMEOUT_MS)
    return () => clearTimeout(timer)
  }, [isWaiting])

  const isFocused = useIsFocused()
  const isCovered = useAppSelector(({audioPlayer, screen}) => audioPlayer.playerVisible || screen.appState !== 'active')
  const isInView = isFocused && !isCovered && rows.length > 0 && !isWaiting
  const view = useAppSelector(({wordmark, appMode}) => `${wordmark.selectedWordmark?.value} ${appMode.mode} ${isInView}`)
  const [shown, setShown] = useState({view, cards})
  if (shown.view !== view || (!isInView && shown.cards !== cards)) setShown({view, cards})

  const lastOrder = useRef(Number.POSITIVE_INFINITY)
  const addLateCards = useEffectEvent(() => {
    if (shown.cards !== cards) setShown({view, cards: takeWithoutPushing({shown: shown.cards, latest: cards, lastInView: lastOrder.current, fontScale})})
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies(cards): runs when new cards have loaded
  useEffect(() => {
    if (isInView) addLateCards()
  }, [cards, isInView])

  const [list] = useState({
    viewabilityConfig,
    onViewableItemsChanged({viewableItems}: {viewableItems: {item: ScreenContentCollection}[]}) {
      lastOrder.current = viewableItems.at(-1)?.item.order ?? Number.POSITIVE_INFINITY
    },
  })
  const shownRows = useMemo(
    // Without rows from the server, the page is empty even if there are promotional cards.
    () => (rows.length > 0 && !isWaiting ? spliceCardsIntoCollections(splitIntoRows(shown.cards, fontScale), rows) : NO_ROWS),
    [shown.cards, fontScale, rows, isWaiting],
  )
  return {shownRows, list}
}
