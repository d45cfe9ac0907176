import {useEffect, useEffectEvent, useRef} from 'react'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {appStore} from '#/data/store/store'
import {setCurrentCarPlayScreen} from '#/navigation/currentScreen'
import {CarPlay, ListTemplate, NowPlayingTemplate} from '#/platform/carplay/carplay'
import type {Row} from '#/platform/carplay/contract'
import {media} from '#/playback/player/media'
import {getOrigin} from '#/playback/player/queue'
import {skipToNextTrack} from '#/playback/player/stateMachine'
import {type CarItem, generateEpisodeItems, getViewer} from '../items'
import {playItem} from '../play'
import {CARPLAY_SCREEN_NOW_PLAYING} from '../vocabulary'
import {createCarList} from './carList'
import {generateCarPlayId} from './templates'

/** Plays an episode selected on CarPlay. The now-playing screen appears at once, while the episode is still loading. */
export function executeSelectedEpisodeActions(item: CarItem, {isOverPlayer = false} = {}) {
  void appStore.dispatch(playItem(item))
  if (isOverPlayer) return CarPlay.popTemplate()
  const onDidAppear = () => void appStore.dispatch(setCurrentCarPlayScreen(CARPLAY_SCREEN_NOW_PLAYING))
  CarPlay.pushTemplate(new NowPlayingTemplate({onDidAppear}), true)
}

function generatePlaybackSpeedSection(speeds: readonly number[], speed: number) {
  const items = speeds.map((id): Row => ({id, text: `${id}x`, ...(id === speed && {symbol: 'checkmark.circle'})}))
  return {header: 'Playback Speed', items}
}

/** Handles the buttons of the now-playing screen while a head unit is connected. */
export function useNowPlayingButtons(openShow: () => void) {
  const dispatch = useAppDispatch()
  const press: Record<string, () => void> = {
    skipToNext: () => void dispatch(skipToNextTrack({markAsDone: false})),
    markAsPlayed: () => void dispatch(skipToNextTrack({markAsDone: true})),
    playbackSpeed: useAudioControlsTemplate(),
    upnext: usePlaylistTemplate(),
    albumartist: openShow,
  }
  const onButton = useEffectEvent((button: string) => press[button]?.())
  useEffect(() => {
    CarPlay.bridge.initializeNowPlayingTemplate()
    const subscription = CarPlay.emitter.addListener('nowPlayingButton', ({button}) => onButton(button))
    return () => subscription.remove()
  }, [])
}

/** Returns a function that opens the list of playback speeds. Its check mark follows the current speed. */
function useAudioControlsTemplate() {
  const dispatch = useAppDispatch()
  const speed = useAppSelector(state => state.audioPlayer.speed)
  const speeds = useAppSelector(state => state.config.audioplayer_playback_speeds)
  const opened = useRef<ListTemplate | null>(null)
  const section = generatePlaybackSpeedSection(speeds.length ? speeds : [speed], speed)
  const update = useEffectEvent(() => opened.current?.updateSections([section]))
  // biome-ignore lint/correctness/useExhaustiveDependencies: `update` depends on these two
  useEffect(update, [speed, speeds])
  return () => {
    opened.current = new ListTemplate({
      id: `cpaudiocontrols-${generateCarPlayId()}`,
      title: 'Audio Controls',
      sections: [section],
      onItemSelect: ({id}) => void dispatch(media()).setPlaybackRate(Number(id)),
    })
    CarPlay.pushTemplate(opened.current)
  }
}

/** Returns a function that opens the queue, and keeps that list up to date. */
function usePlaylistTemplate() {
  const dispatch = useAppDispatch()
  const episodes = useAppSelector(state => state.playlist.playlistEpisodes)
  const opened = useRef<ReturnType<typeof createCarList> | null>(null)
  const update = () => opened.current?.show(generateEpisodeItems(getViewer(appStore.getState()), episodes))
  const onChange = useEffectEvent(update)
  // biome-ignore lint/correctness/useExhaustiveDependencies: update when the queue changes
  useEffect(onChange, [episodes])
  return () => {
    opened.current = createCarList({
      prefix: 'cpupnext',
      title: 'Up Next',
      message: {title: '', subtitle: 'No Episodes in Up Next'},
      // Keeps the same queue after the selected episode.
      select(item) {
        const {isFromDownloads, curatedMixId} = dispatch(getOrigin())
        executeSelectedEpisodeActions({...item, isFromDownloads, curatedMixId: curatedMixId ?? undefined}, {isOverPlayer: true})
      },
    })
    CarPlay.pushTemplate(opened.current.template)
    update()
  }
}
