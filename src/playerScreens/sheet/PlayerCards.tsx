import {useAppSelector} from '#/data/store/hooks'
import {BrazeContentCardsCarousel} from '#/design/catalogue/contentCards/BrazeContentCardsCarousel'
import {CONTENT_CARD_PLACEMENT} from '#/design/catalogue/contentCards/contentCards'
import {useBrazeContentCardRow} from '#/design/catalogue/contentCards/useBrazeContentCardRow'

/** What is promoted beside the episode in the player. */
export function PlayerCards() {
  const episodeId = useAppSelector(state => state.audioPlayer.currentEpisode?.id)
  const showId = useAppSelector(state => state.audioPlayer.currentEpisode?.seriesID)
  const {cards, height} = useBrazeContentCardRow({screen: CONTENT_CARD_PLACEMENT.PLAYER, showId, episodeId})
  return <BrazeContentCardsCarousel contentCards={cards} height={height} order={1} />
}
