import {StyleSheet, View} from 'react-native'
import defaultArtwork from '#/assets/images/default-image.png'
import type {Episode} from '#/data/content/records'
import {DOWNLOADS_SET_DOWNLOADED_EPISODES, setDownloadInProgress, setDownloadProgressPercent} from '#/data/store/slices/downloads'
import {PlayPauseButton} from '#/design/episode/PlayPauseButton'
import {Image} from '#/design/primitives/Image'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {DownloadEpisodeButton} from '#/playback/downloads/DownloadEpisodeButton'
import {AtmosWarningModal} from '#/playback/player/view/AtmosWarningModal'
import {RestrictedBatteryModal} from '#/playback/player/view/RestrictedBatteryModal'
import {OfflineModal} from '#/shell/offline/OfflineModal'
import {ProgressDisplay} from '#/shows/episodes/ProgressDisplay'
import {InsufficientStorageModal} from '#/shows/library/InsufficientStorageModal'
import {type Section, Specimen, Stage} from '../Specimen'
import {type Event, WithStore} from '../WithStore'

const episode = (id: string, title: string): Episode => ({id, title, duration: 2700})
const ready = episode('ready', 'The Last Train out of Marlow')
const starting = episode('starting', 'What the River Took')
const running = [20, 60, 100].map(percent => ({percent, ...episode(`running-${percent}`, `A Light on the Long Pier, at ${percent} %`)}))
const downloaded = episode('downloaded', 'The Keeper’s Log')

const stored = {episodeData: {episode: downloaded, downloadTime: 0, isAtmosTrack: false, isPenthera: true, isBrimolaPlus: false}}

/** Puts each of the episodes above into the download state in its title. */
const downloads: Event[] = [
  setDownloadInProgress(starting.id, true),
  ...running.map(({id, percent}) => setDownloadProgressPercent(id, percent)),
  {type: DOWNLOADS_SET_DOWNLOADED_EPISODES, payload: {downloadedEpisodes: [stored]}},
]

const Rows = () => (
  <WithStore events={downloads}>
    {[ready, starting, ...running, downloaded].map(item => (
      <View key={item.id} style={styles.row}>
        <View style={styles.title}>
          <Image local source={defaultArtwork} style={styles.artwork} />
          <Text textStyle="card16" style={styles.titleText}>
            {item.title}
          </Text>
        </View>
        <View style={styles.controls}>
          <PlayPauseButton color={colors.MediumGrey} circleFill={colors.OffWhite} containerStyle={styles.play} testIdPrefix={`${item.id}-`} />
          <ProgressDisplay durationDisplay="45m" />
          <DownloadEpisodeButton episode={item} style={styles.download} />
        </View>
      </View>
    ))}
  </WithStore>
)

const Labelled = () => (
  <WithStore events={downloads}>
    <View style={styles.labelled}>
      {[ready, starting, ...running.slice(1, 2), downloaded].map(item => (
        <View key={item.id} style={styles.item}>
          <DownloadEpisodeButton episode={item} style={styles.large} labelStyle={styles.label} withLabel />
        </View>
      ))}
    </View>
  </WithStore>
)

export const sections: Section[] = [
  {title: 'Download button in episode rows', render: () => <Rows />},
  {
    title: 'Download button with its label',
    render: () => (
      <Specimen label="ready, starting, at 60 %, downloaded">
        <Labelled />
      </Specimen>
    ),
  },
  {
    title: 'Notices of downloads and player',
    render: () => (
      <>
        <Stage label="no network" height={400}>
          <View style={styles.notice}>
            <OfflineModal />
          </View>
        </Stage>
        <Stage label="no network, without downloads" height={330}>
          <View style={styles.notice}>
            <OfflineModal bodyText="This show needs a network." bodyTextStyle="body14" secondButtonText="Check Again" />
          </View>
        </Stage>
        <Stage label="no room on the device" height={400}>
          <InsufficientStorageModal />
        </Stage>
        <Stage label="Dolby Atmos over mobile data" height={480}>
          <AtmosWarningModal />
        </Stage>
        <Stage label="restricted battery" height={540}>
          <RestrictedBatteryModal />
        </Stage>
      </>
    ),
  },
]

const styles = StyleSheet.create({
  row: {borderTopWidth: 1, borderColor: colors.Divider, paddingTop: 10, paddingBottom: 10},
  title: {flexDirection: 'row', alignItems: 'center', gap: 8},
  titleText: {flexShrink: 1},
  artwork: {width: 48, height: 48, borderRadius: 4},
  controls: {flexDirection: 'row', alignItems: 'center', height: 48, marginTop: 8},
  play: {width: 36, height: 36, margin: 6},
  download: {width: 28, height: 28, margin: 10, marginLeft: 'auto'},
  notice: {flex: 1, justifyContent: 'center'},
  labelled: {flexWrap: 'wrap', flexDirection: 'row'},
  item: {minWidth: 96, flexGrow: 1, marginBottom: 8, alignItems: 'center'},
  large: {width: 32, height: 32},
  label: {marginTop: 5, fontSize: 10, color: colors.Pale},
})
