import {memo, useState} from 'react'
import {EpisodeTile} from '#/catalogue/featured/EpisodeTile'
import {isAutomation} from '#/core/env'
import {CLOUDINARY_CONTINUE_LISTENING_IMAGE_WIDTH} from '#/data/content/artwork'
import type {Episode} from '#/data/content/records'
import {useAppSelector} from '#/data/store/hooks'
import {type CardPlace, useOpenEpisode} from './useOpenEpisode'

const NO_IMAGES: [] = []

export const ContinueListeningCard = memo(function ContinueListeningCard({episode, ...place}: CardPlace & {episode: Episode}) {
  const open = useOpenEpisode(episode, 'Continue Listening', place)
  const curatedMix = useAppSelector(state => state.listeningHistory.curatedMixStorage[episode.id])
  const [isOpening, setIsOpening] = useState(false)

  const press = async () => {
    setIsOpening(true)
    await open({isCuratedMix: Boolean(curatedMix), curatedMixId: curatedMix?.id})
    setIsOpening(false)
  }

  return (
    <EpisodeTile
      episode={episode}
      images={episode.images ?? NO_IMAGES}
      imageWidth={CLOUDINARY_CONTINUE_LISTENING_IMAGE_WIDTH}
      onPress={press}
      disabled={isOpening}
      accessible={!isAutomation}
      testID="continue-listening-card"
      titleTestID="continue-episode-title"
      metadataTestID="continue-season-episode"
      durationTestID="continue-duration"
    />
  )
})
