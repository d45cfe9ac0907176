import {useEffect} from 'react'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {setDisplayingVideo} from '#/data/store/slices/audioPlayer'
import {shouldDisplayVideo} from './videoMode'

/** Returns whether to show the video, and syncs it to `audioPlayer.displayVideo` for all other code. */
export function useDisplayVideo(): boolean {
  const dispatch = useAppDispatch()
  const displayVideo = useAppSelector(shouldDisplayVideo)
  const storedValue = useAppSelector(state => state.audioPlayer.displayVideo)
  useEffect(() => {
    if (storedValue !== displayVideo) dispatch(setDisplayingVideo({displayVideo}))
  }, [dispatch, displayVideo, storedValue])
  return displayVideo
}
