import {StyleSheet} from 'react-native'
import type {Episode} from '#/data/content/records'
import {useAppSelector} from '#/data/store/hooks'
import {getProgress, isCurrentEpisode} from '#/data/store/selectors'
import {filledShare} from '#/design/episode/filledShare'
import {ProgressBar} from '#/design/episode/ProgressBar'

/** The progress bar on an episode's artwork. A separate component that selects whole per cents, so that playback rarely re-renders it, and never the card. */
export function EpisodeProgress({episode}: {episode: Episode}) {
  const percent = useAppSelector(state =>
    filledShare(isCurrentEpisode(state, episode.id) ? state.audioPlayer.percentageCompleted : getProgress(state, episode)),
  )
  return <ProgressBar percent={percent} containerStyle={styles.bar} />
}

const styles = StyleSheet.create({bar: {position: 'absolute', bottom: 0, left: 0}})
