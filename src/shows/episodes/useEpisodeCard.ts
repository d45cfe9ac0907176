import {useContext, useMemo} from 'react'
import {getAnalyticsCurrentTab} from '#/data/analytics/origin'
import {CLOUDINARY_EPISODE_CARD_IMAGE_WIDTH, getImageUrlByWidth, IMAGE_STANDARD_SIZES} from '#/data/content/artwork'
import {getEpisodeProgress, isEpisodeComplete} from '#/data/content/progress'
import type {Episode, ImageAsset} from '#/data/content/records'
import {SCREEN_EPISODE, TAB_SEARCH} from '#/data/screens'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {isCurrentEpisode, isEpisodePlaying} from '#/data/store/selectors'
import {useWaiting} from '#/design/useWaiting'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {MediaAPIContext} from '#/playback/player/contexts'
import {navigateToPlayerWithEpisodeId} from '#/playback/player/entry'

/** How far the listener is in the episode, and whether it plays. Only the row of the player's episode follows the player. */
export function usePlaybackState(item: Episode, isComplete: boolean) {
  const isCurrent = useAppSelector(state => isCurrentEpisode(state, item.id))
  const isPlaying = useAppSelector(state => isEpisodePlaying(state, item.id))
  const progress = useAppSelector(({audioPlayer}) => (isCurrent ? audioPlayer.percentageCompleted : getEpisodeProgress(item)))
  return {isPlaying, progress, isCompleted: isCurrent ? isEpisodeComplete({episode: item, percentageCompleted: progress}) : isComplete}
}

type Pressed = {item: Episode; isPlaying: boolean; isCuratedMix: boolean; curatedMixId: string | null}

export function useEpisodePresses({item, isPlaying, isCuratedMix, curatedMixId}: Pressed) {
  const dispatch = useAppDispatch()
  const {navigate} = useBrimolaNavigation()
  const {pause} = useContext(MediaAPIContext)
  const {isWaiting, waitFor} = useWaiting()

  return {
    isWaiting,
    onDetailsPress: () => navigate(SCREEN_EPISODE, {episodeID: item.id, isCuratedMix, curatedMixId}),
    onPlayPausePress: () => {
      if (isPlaying) {
        void pause()
        return
      }
      const opening = {
        episodeID: item.id,
        includeQueryID: getAnalyticsCurrentTab() === TAB_SEARCH,
        isCuratedMix,
        curatedMixId,
      }
      void waitFor(dispatch(navigateToPlayerWithEpisodeId(opening)))
    },
  }
}

type Artwork = {item: Episode; seriesImages?: ImageAsset[] | null; fallbackEpisodeImage?: string | null}

/** The episode's own picture, its season's or its show's. */
export function useArtwork({item, seriesImages, fallbackEpisodeImage}: Artwork) {
  return useMemo(() => {
    const size = {width: IMAGE_STANDARD_SIZES.SMALL, cloudinaryWidth: CLOUDINARY_EPISODE_CARD_IMAGE_WIDTH, seriesImages}
    const addressOf = (images?: ImageAsset[] | null) => (images?.length ? getImageUrlByWidth({images, ...size}) : null)
    return {uri: addressOf(item.images) || addressOf(item.season?.images) || fallbackEpisodeImage}
  }, [item, seriesImages, fallbackEpisodeImage])
}
