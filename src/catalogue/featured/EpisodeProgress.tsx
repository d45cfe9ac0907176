import {StyleSheet} from 'react-native'
import type {Episode} from '#/data/content/records'
import {useAppSelector} from '#/data/store/hooks'
import {getProgress, isCurrentEpisode} from '#/data/store/selectors'
import {filledShare} from '#/design/episode/filledShare'
import {ProgressBar} from '#/design/episode/ProgressBar'

/** Along the lower edge of an episode's artwork. Follows the player without redrawing the card, and only by whole per cent. */
export function EpisodeProgress({episode}: {episode: Episode}) {
  const percent = useAppSelector(state =>
    filledShare(isCurrentEpisode(state, episode.id) ? state.audioPlayer.percentageCompleted : getProgress(state, episode)),
  )
  return <ProgressBar percent={percent} containerStyle={styles.bar} />
}

const styles = StyleSheet.create({bar: {position: 'absolute', bottom: 0, left: 0}})
