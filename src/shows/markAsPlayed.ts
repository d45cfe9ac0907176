import {info} from '#/core/logger/logger'
import type {Episode} from '#/data/content/records'
import type {AppThunk} from '#/data/store/rootReducer'
import {isCurrentEpisode, isPaused} from '#/data/store/selectors'
import {setPercentageCompleted} from '#/data/store/slices/audioPlayer'
import {reset} from '#/playback/player/commands'
import {media} from '#/playback/player/media'
import {storeBookmark} from '#/playback/player/progress/bookmarks'

/** Marks an episode as played or unplayed. If it is in the player, it is removed from there or restarted. Never rejects. */
export const markAsPlayed =
  (episode: Episode, isPlayed: boolean): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const isLoaded = isCurrentEpisode(getState(), episode.id)
    if (isLoaded && isPlayed) {
      // Pausing saves the current position, so it must happen before the new progress is saved.
      if (!isPaused(getState())) await dispatch(media()).pause()
      await dispatch(reset())
    } else if (isLoaded) {
      dispatch(media()).restart()
      dispatch(setPercentageCompleted({percentageCompleted: 0}))
    }

    info(`Listening History: Mark ${isPlayed ? 'played' : 'unplayed'}`, {episodeID: episode.id})
    const percentageCompleted = isPlayed ? 100 : 0
    await dispatch(storeBookmark({currentEpisode: episode, percentageCompleted, shouldSaveMostRecentHistory: false}))
  }
