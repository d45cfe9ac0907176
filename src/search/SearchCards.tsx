import {BrazeContentCardsCarousel} from '#/catalogue/contentCards/BrazeContentCardsCarousel'
import {CONTENT_CARD_PLACEMENT} from '#/catalogue/contentCards/contentCards'
import {useBrazeContentCardRow} from '#/catalogue/contentCards/useBrazeContentCardRow'

const place = {screen: CONTENT_CARD_PLACEMENT.SEARCH}

/** What is promoted to listeners who look around. */
export function SearchCards({marginHorizontal}: {marginHorizontal?: number}) {
  const {cards, height} = useBrazeContentCardRow(place)
  return <BrazeContentCardsCarousel contentCards={cards} height={height} order={1} marginHorizontal={marginHorizontal} />
}
