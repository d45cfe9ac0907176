import {useEffect} from 'react'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {setDisplayingVideo} from '#/data/store/slices/audioPlayer'
import {shouldDisplayVideo} from './videoMode'

/** Keeps `displayVideo` of the player's slice, which everybody asks, and gives it. */
export function useDisplayVideo(): boolean {
  const dispatch = useAppDispatch()
  const displayVideo = useAppSelector(shouldDisplayVideo)
  const told = useAppSelector(state => state.audioPlayer.displayVideo)
  useEffect(() => {
    if (told !== displayVideo) dispatch(setDisplayingVideo({displayVideo}))
  }, [dispatch, displayVideo, told])
  return displayVideo
}
