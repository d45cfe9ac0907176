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

/** Progress and playback state of a row. Only the row of the current episode re-renders with the player's progress. */
export function usePlaybackState(item: Episode, isComplete: boolean) {
  const isCurrent = useAppSelector(state => isCurrentEpisode(state, item.id))
  const isPlaying = useAppSelector(state => isEpisodePlaying(state, item.id))
  const progress = useAppSelector(({audioPlayer}) => (isCurrent ? audioPlayer.percentageCompleted : getEpisodeProgress(item)))
  return {isPlaying, progress, isCompleted: isCurrent ? isEpisodeComplete({episode: item, percentageCompleted: progress}) : isComplete}
}

type PressOptions = {item: Episode; isPlaying: boolean; isCuratedMix: boolean; curatedMixId: string | null}

export function useEpisodePresses({item, isPlaying, isCuratedMix, curatedMixId}: PressOptions) {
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
      const options = {
        episodeID: item.id,
        includeQueryID: getAnalyticsCurrentTab() === TAB_SEARCH,
        isCuratedMix,
        curatedMixId,
      }
      void waitFor(dispatch(navigateToPlayerWithEpisodeId(options)))
    },
  }
}

type Artwork = {item: Episode; seriesImages?: ImageAsset[] | null; fallbackEpisodeImage?: string | null}

/** The episode's own artwork, else that of its season or show. */
export function useArtwork({item, seriesImages, fallbackEpisodeImage}: Artwork) {
  return useMemo(() => {
    const size = {width: IMAGE_STANDARD_SIZES.SMALL, cloudinaryWidth: CLOUDINARY_EPISODE_CARD_IMAGE_WIDTH, seriesImages}
    const getUrl = (images?: ImageAsset[] | null) => (images?.length ? getImageUrlByWidth({images, ...size}) : null)
    return {uri: getUrl(item.images) || getUrl(item.season?.images) || fallbackEpisodeImage}
  }, [item, seriesImages, fallbackEpisodeImage])
}
