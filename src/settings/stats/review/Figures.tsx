/*
 * Shows the numbers of the year in review: the completed episodes, the listening time and the type
 * of listener that follows from it. The components hold no state. Each passes its number through a
 * helper from yearInReview and lays out the result, so rounding and thresholds are decided there
 * and not here. The listening time is required and can have a fraction, while the number of
 * episodes can be missing.
 */
import {StyleSheet, View} from 'react-native'
import {colors} from '#/design/tokens/colors'
import {StatText} from '../StatText'
import {formatTotal, getListenerType, splitMinutes} from '../yearInReview'

/**
 * A missing total appears as 0, because formatTotal replaces it.
 */
export const Episodes = ({total}: {total?: number | null}) => (
  <View style={styles.episodes}>
    <StatText text="YOU COMPLETED" textStyle="listeningStatsObsidian" fitLines={1} />
    <View style={styles.box}>
      <StatText textStyle="listeningStatsEpisodes" fitLines={1} testID="listening-stats-total-episodes-completed">
        {formatTotal(total)}
      </StatText>
    </View>
    <StatText text="EPISODES" textStyle="listeningStatsObsidian" fitLines={1} />
  </View>
)

export function Time({totalMinutes}: {totalMinutes: number}) {
  // 125.75 minutes become "2 Hours", "5 Minutes" and "45 Seconds". Hours are not carried over into
  // days, so 3000 minutes read "50 Hours". The finished texts also serve as React keys, and they
  // stay distinct even when the numbers are equal, as each names another unit.
  const {hours, minutes, seconds} = splitMinutes(totalMinutes)
  return (
    <View style={styles.time}>
      {[`${hours} Hours`, `${minutes} Minutes`, `${seconds} Seconds`].map(entry => (
        <View key={entry} style={styles.entry}>
          <View style={styles.square} />
          <StatText textStyle="listeningStatsTimes">{entry}</StatText>
        </View>
      ))}
    </View>
  )
}

export function ListenerType({totalMinutes}: {totalMinutes: number}) {
  // Expects the same unrounded total as Time, since the limits are compared with the fraction:
  // 499.9 minutes still make a laidback listener, 500 a loyal one.
  const {name, description} = getListenerType(totalMinutes)
  return (
    <View style={styles.type}>
      <View style={styles.card}>
        <StatText text="YOU'RE A" textStyle="listeningStatsObsidian" fitLines={2} />
        <StatText textStyle="listeningStatsEpisodes" fitLines={2} style={styles.centered} testID="listening-type-name">
          {name}
        </StatText>
        <StatText textStyle="listeningStatsTimes" fitLines={2} style={styles.centered} testID="listening-type-description">
          {description}
        </StatText>
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  episodes: {height: 160, alignItems: 'center', justifyContent: 'center', backgroundColor: colors.Mint},
  box: {paddingHorizontal: 16, backgroundColor: colors.Peacock},
  time: {height: 50, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-evenly'},
  entry: {flexDirection: 'row', alignItems: 'center', gap: 8},
  square: {width: 8, height: 8, backgroundColor: colors.Obsidian, transform: [{rotate: '20deg'}]},
  type: {padding: 20, backgroundColor: colors.Mint},
  card: {alignItems: 'center', gap: 8, padding: 20, borderRadius: 20, backgroundColor: colors.Peacock},
  centered: {textAlign: 'center'},
})
