import type {ReactNode} from 'react'
import {View} from 'react-native'
import {LOADING_FLOW_UI_STATE_READY, TRACK_PLAYER_UI_STATE_PLAYING} from '#/core/names/player'
import type {PlayerEpisode} from '#/data/content/records'
import {
  AUDIOPLAYER_SET_CURRENT_EPISODE,
  AUDIOPLAYER_SET_LOADING_FLOW_STATE,
  AUDIOPLAYER_SET_SLEEP_TIMER,
  AUDIOPLAYER_SET_SPEED,
  AUDIOPLAYER_SET_UI_PLAYER_STATE,
  setDuration,
  setIsAtmosTrack,
  setIsTrackPlayerSpatialAudioEnabled,
  setPercentageCompleted,
  setPosition,
} from '#/data/store/slices/audioPlayer'
import {setIsOfflineBuffered} from '#/data/store/slices/netInfo'
import {setPlaylist} from '#/data/store/slices/playlist'
import {PlayerControlProgressBar} from '#/playback/player/view/PlayerControlProgressBar'
import {PlayerSlider} from '#/playback/player/view/PlayerSlider'
import {MiniPlayerControls} from '#/playerScreens/mini/MiniPlayerControls'
import {OverflowModal} from '#/playerScreens/sheet/OverflowModal'
import {PlayerControls} from '#/playerScreens/sheet/PlayerControls'
import {PlayerSpeedModal} from '#/playerScreens/sheet/PlayerSpeedModal'
import {Playlist} from '#/playerScreens/sheet/Playlist'
import {SleepTimerSheet} from '#/playerScreens/sheet/SleepTimerSheet'
import {type Section, Specimen, Stage} from '../Specimen'
import {type Event, WithStore} from '../WithStore'

const episode: PlayerEpisode = {
  id: 'umbrella',
  title: 'Mrs Oduya’s Umbrella',
  duration: 2412,
  episodeType: 'full',
  episodeNumber: 4,
  season: {id: 'two', seasonNumber: 2},
  publishDate: '2026-03-24T08:00:00.000Z',
  series: {id: 'ferry', title: 'The Long Ferry', order: 'serialized'},
}
const longEpisode: PlayerEpisode = {
  ...episode,
  id: 'long',
  title: 'An Unreasonably Long Title, in Which the Captain &amp; Everybody Else Forget What They Came For',
  explicit: true,
  mediaFeatureKeywords: ['video'],
  series: {id: 'names', title: 'The Society for the Preservation of Very Long Names'},
}
const queue: PlayerEpisode[] = [
  {...episode, id: 'piano', title: 'The Lounge Piano', episodeNumber: 5},
  {...longEpisode, id: 'bonus', episodeType: 'bonus'},
]

const POSITION_SECONDS = 1005

const isReady = {type: AUDIOPLAYER_SET_LOADING_FLOW_STATE, payload: {loadingState: LOADING_FLOW_UI_STATE_READY}} as const
const isPlaying = {type: AUDIOPLAYER_SET_UI_PLAYER_STATE, payload: {playerState: TRACK_PLAYER_UI_STATE_PLAYING}} as const
const hasSpeed = {type: AUDIOPLAYER_SET_SPEED, payload: {speed: 1.75}} as const
const sleepsIn = (minutes: number) =>
  ({type: AUDIOPLAYER_SET_SLEEP_TIMER, payload: {sleepTimerValue: minutes, sleepTimerExpiration: Date.now() + minutes * 60_000}}) as const

/** A separate player with an episode at this position. */
function Loaded({with: loaded = episode, then = [isReady], children}: {with?: PlayerEpisode; then?: Event[]; children: ReactNode}) {
  const initialEvents: Event[] = [
    {type: AUDIOPLAYER_SET_CURRENT_EPISODE, payload: {episode: loaded}},
    setDuration({duration: loaded.duration ?? 0}),
    setPosition({position: POSITION_SECONDS}),
    setPercentageCompleted({percentageCompleted: 41.7}),
    setPlaylist({playlistEpisodes: queue, playlistTitle: 'The Long Ferry'}),
  ]
  return <WithStore events={[...initialEvents, ...then]}>{children}</WithStore>
}

export const sections: Section[] = [
  {
    title: 'Player controls',
    render: () => (
      <>
        <Specimen label="paused">
          <Loaded>
            <PlayerControls />
          </Loaded>
        </Specimen>
        <Specimen label="playing faster, Dolby Atmos, sleep timer on, long titles">
          <Loaded
            with={longEpisode}
            then={[
              isReady,
              isPlaying,
              hasSpeed,
              sleepsIn(30),
              setIsAtmosTrack({isAtmosTrack: true}),
              setIsTrackPlayerSpatialAudioEnabled({spatialAudioEnabled: true}),
            ]}
          >
            <PlayerControls />
          </Loaded>
        </Specimen>
        <Specimen label="loading">
          <Loaded then={[]}>
            <PlayerControls />
          </Loaded>
        </Specimen>
        <Specimen label="over a video">
          <Loaded>
            <PlayerControlProgressBar forVideo />
          </Loaded>
        </Specimen>
        <Specimen label="slider without its thumb">
          <PlayerSlider duration={episode.duration ?? 0} position={POSITION_SECONDS} overrideThumbImage />
        </Specimen>
      </>
    ),
  },
  {
    title: 'Mini player',
    render: () => (
      <Stage label="above the tab bar" height={160}>
        <Loaded with={longEpisode} then={[isReady, isPlaying]}>
          <MiniPlayerControls />
        </Loaded>
      </Stage>
    ),
  },
  {
    title: 'Now playing and up next',
    render: () => (
      <Specimen label="offline: what is not downloaded cannot be played">
        <Loaded then={[setIsOfflineBuffered(true)]}>
          <Playlist />
        </Loaded>
      </Specimen>
    ),
  },
  {
    title: 'Player sheets',
    render: () => (
      <>
        <Sheet label="playback speed" height={470}>
          <PlayerSpeedModal speed={1.25} />
        </Sheet>
        <Sheet label="sleep timer" height={550} then={[sleepsIn(15)]}>
          <SleepTimerSheet />
        </Sheet>
        <Sheet label="episode options" height={680}>
          <OverflowModal />
        </Sheet>
      </>
    ),
  },
]

const Sheet = ({label, height, then, children}: {label: string; height: number; then?: Event[]; children: ReactNode}) => (
  <Stage label={label} height={height}>
    <Loaded then={then}>
      <View style={{height}}>{children}</View>
    </Loaded>
  </Stage>
)
