import {BrazeContentCardsCarousel} from '#/catalogue/contentCards/BrazeContentCardsCarousel'
import {CONTENT_CARD_PLACEMENT} from '#/catalogue/contentCards/contentCards'
import {useBrazeContentCardRow} from '#/catalogue/contentCards/useBrazeContentCardRow'
import {useAppSelector} from '#/data/store/hooks'

/** Promotional cards in the player. */
export function PlayerCards() {
  const episodeId = useAppSelector(state => state.audioPlayer.currentEpisode?.id)
  const showId = useAppSelector(state => state.audioPlayer.currentEpisode?.seriesID)
  const {cards, height} = useBrazeContentCardRow({screen: CONTENT_CARD_PLACEMENT.PLAYER, showId, episodeId})
  return <BrazeContentCardsCarousel contentCards={cards} height={height} order={1} />
}
