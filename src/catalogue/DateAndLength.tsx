import type {ReactNode} from 'react'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {formatDuration, formatReleaseDate, getPlayerTrackTimes} from '#/data/content/displayTexts'
import type {Episode} from '#/data/content/records'
import {useIsEntitled} from '#/data/store/useIsEntitled'
import {Calendar} from '#/design/icons/app/Calendar'
import {Clock} from '#/design/icons/player/Clock'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'

type DateAndLengthProps = {episode?: Episode | null; dateTestID: string; lengthTestID: string; style?: StyleProp<ViewStyle>}

/** An episode's release date and duration. Unknown values are left out. */
export function DateAndLength({episode, dateTestID, lengthTestID, style}: DateAndLengthProps) {
  const isPlusUser = useIsEntitled()
  const duration = formatDuration(episode?.duration, episode?.durationPlus, isPlusUser)
  return (
    <View style={[styles.facts, style]}>
      <Fact icon={<Calendar color={colors.Pale} />} text={formatReleaseDate(episode, isPlusUser)} testID={dateTestID} />
      <Fact icon={<Clock color={colors.Pale} />} text={duration ? getPlayerTrackTimes({position: 0, duration}).timeRemaining : null} testID={lengthTestID} />
    </View>
  )
}

const Fact = ({icon, text, testID}: {icon: ReactNode; text: string | null; testID: string}) =>
  text ? (
    <View style={styles.fact}>
      <View style={styles.icon}>{icon}</View>
      <Text textStyle="body12" style={styles.text} testID={testID}>
        {text}
      </Text>
    </View>
  ) : null

const styles = StyleSheet.create({
  facts: {flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', columnGap: 20},
  fact: {flexDirection: 'row', alignItems: 'center', gap: 6},
  icon: {width: 16, height: 16},
  text: {color: colors.Pale},
})
