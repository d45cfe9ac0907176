import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import type {Episode, Series} from '#/data/content/records'
import {SUBSCRIPTION_FREE, SUBSCRIPTION_PLUS} from '#/data/content/tier'
import {CUSTOMER_SET_CUSTOMER} from '#/data/store/slices/customer'
import {Badge} from '#/design/episode/Badge'
import {DotSeparatedText} from '#/design/episode/DotSeparatedText'
import {PlayPauseButton} from '#/design/episode/PlayPauseButton'
import {ProgressBar} from '#/design/episode/ProgressBar'
import {PromoBadge} from '#/design/episode/PromoBadge'
import {colors} from '#/design/tokens/colors'
import {AtmosAbbreviated, BadgeRow, ExplicitBadgeFull, VideoBadge} from '#/shows/episodes/badges'
import {ProgressDisplay} from '#/shows/episodes/ProgressDisplay'
import {WithStore} from '../WithStore'

/** Renders the components for a user with this store state. */
export const WithUser = ({isPlusUser = false, children}: {isPlusUser?: boolean; children: ReactNode}) => (
  <WithStore events={[{type: CUSTOMER_SET_CUSTOMER, payload: {customer: {entitlement: isPlusUser ? SUBSCRIPTION_PLUS : SUBSCRIPTION_FREE}}}]}>
    {children}
  </WithStore>
)

const exclusiveSeries: Series = {id: 'series', title: 'The Long Way Home', exclusive: true, seasonCount: 3}
const exclusiveEpisode: Episode = {id: 'episode', hasMediaPlus: true, hasMedia: false}
const fullyBadged: Episode = {id: 'badged', explicit: true, mediaFeatureKeywords: ['video', 'atmos'], episodeType: 'bonus'}

export const sections = [
  {
    title: 'Play and pause',
    render: () => (
      <View style={styles.row}>
        <PlayPauseButton containerStyle={styles.button} testIdPrefix="filled-" />
        <PlayPauseButton isPlaying containerStyle={styles.button} testIdPrefix="filled-" />
        <PlayPauseButton color={colors.MediumGrey} circleFill={colors.OffWhite} containerStyle={styles.button} testIdPrefix="row-" />
        <PlayPauseButton noFill containerStyle={styles.button} testIdPrefix="outlined-" />
        <PlayPauseButton noFill isPlaying containerStyle={styles.button} testIdPrefix="outlined-" />
        <PlayPauseButton useUnentitledPlayButton containerStyle={styles.button} testIdPrefix="locked-" />
        <PlayPauseButton loading containerStyle={styles.button} />
      </View>
    ),
  },
  {
    title: 'Listening progress',
    render: () => (
      <View style={styles.column}>
        <ProgressBar percent={1} />
        <ProgressBar percent={50} />
        <ProgressBar percent={50} borderHasRadius />
        <ProgressBar percent={50} borderHasBottomRadius={false} />
        <ProgressBar percent={100} />
        <ProgressDisplay isPlaying />
        <ProgressDisplay percentageCompleted={96} />
        <ProgressDisplay percentageCompleted={40} duration={3600} />
        <ProgressDisplay durationDisplay="1h5m" />
      </View>
    ),
  },
  {
    title: 'Facts of an episode',
    render: () => (
      <WithUser isPlusUser>
        <View style={styles.column}>
          <DotSeparatedText
            elementOne="Jan 5, 2024"
            elementTwo="1h5m"
            elementThree="S2:E5"
            accessibilityLabelOne="Released on January 5, 2024"
            accessibilityLabelTwo="1 hour 5 minutes"
            accessibilityLabelThree="Season 2, episode 5"
          />
          <DotSeparatedText elementOne="Jan 5, 2024" elementThree="S2:E5" />
          <BadgeRow episode={fullyBadged} />
          <BadgeRow episode={{episodeType: 'trailer'}} />
          <View style={styles.row}>
            <ExplicitBadgeFull height={18} />
            <VideoBadge />
            <AtmosAbbreviated />
            <Badge text="trailer" style={styles.badge} />
          </View>
        </View>
      </WithUser>
    ),
  },
  {
    title: 'For Plus users only',
    render: () => (
      <WithUser>
        <View style={styles.column}>
          <PromoBadge episode={exclusiveEpisode} />
          <PromoBadge episode={exclusiveEpisode} promoBadgeStyle={styles.largeBadge} />
          <PromoBadge series={exclusiveSeries} shortBadge />
          <PromoBadge series={exclusiveSeries} />
        </View>
      </WithUser>
    ),
  },
]

const styles = StyleSheet.create({
  row: {flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 12},
  column: {gap: 16},
  button: {width: 36, height: 36},
  badge: {paddingHorizontal: 4, paddingVertical: 2},
  largeBadge: {width: 56, height: 36},
})
