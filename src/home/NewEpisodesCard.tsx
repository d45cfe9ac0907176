import {memo} from 'react'
import {EpisodeTile} from '#/catalogue/featured/EpisodeTile'
import {CLOUDINARY_NEW_EPISODE_CARD_IMAGE_WIDTH} from '#/data/content/artwork'
import type {Episode} from '#/data/content/records'
import {type CardPlace, useOpenEpisode} from './useOpenEpisode'

export const NewEpisodesCard = memo(function NewEpisodesCard({episode, ...place}: CardPlace & {episode: Episode}) {
  const open = useOpenEpisode(episode, 'New Episodes', place)
  return (
    <EpisodeTile
      episode={episode}
      images={episode.images}
      imageWidth={CLOUDINARY_NEW_EPISODE_CARD_IMAGE_WIDTH}
      onPress={() => open()}
      testID="New Episodes Content Card"
      titleTestID="New Episode Title"
    />
  )
})
