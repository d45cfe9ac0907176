import type {MaterialTopTabScreenProps} from '@react-navigation/material-top-tabs'
import {useEffect, useMemo, useRef} from 'react'
import {FlatList, ScrollView, StyleSheet, View} from 'react-native'
import {NoEntries} from '#/catalogue/NoEntries'
import {OffsetFooter} from '#/catalogue/OffsetFooter'
import {useFontScale} from '#/core/hooks/useFontScale'
import {isKidsMode} from '#/data/content/appMode'
import type {DownloadedEpisodeItem} from '#/data/content/records'
import {SCREEN_LIBRARY_DOWNLOADS, type ScreenParams, type TAB_LIBRARY_DOWNLOADS} from '#/data/screens'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {areDownloadsRead} from '#/data/store/slices/downloads'
import {deleteDownloadsAlert} from '#/design/alerts'
import {TouchableText} from '#/design/primitives/TouchableText'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {MAX_FONT_SCALE} from '#/design/tokens/fonts'
import {useCurrentScreen} from '#/navigation/useCurrentScreen'
import {deleteAllDownloads, deleteEpisodes} from '#/playback/downloads/commands'
import {LateSpinner} from '../LateSpinner'
import {getDownloadRows} from './downloadRows'
import {EpisodeRowItem} from './EpisodeRowItem'
import type {Swiped} from './InstantSwipeable'

const ROW_PADDING = 24
const ROW_CONTENT = 64

type DownloadsProps = Pick<MaterialTopTabScreenProps<ScreenParams, typeof TAB_LIBRARY_DOWNLOADS>, 'navigation'>

/** The downloaded episodes. */
export function Downloads({navigation}: DownloadsProps) {
  const dispatch = useAppDispatch()
  const downloadedEpisodes = useAppSelector(state => state.downloads.downloadedEpisodes)
  const isRead = useAppSelector(areDownloadsRead)
  const isForKids = useAppSelector(state => isKidsMode(state.appMode))
  const rows = useMemo(() => getDownloadRows(downloadedEpisodes, isForKids), [downloadedEpisodes, isForKids])
  // A link opens this tab without animation. Enable it again for the next time.
  useCurrentScreen(SCREEN_LIBRARY_DOWNLOADS, () => navigation.setParams({animationEnabled: null}))

  // In kids mode, delete only the visible downloads.
  const deleteAll = () => void dispatch(isForKids ? deleteEpisodes(rows.map(({episodeData}) => episodeData.episode.id)) : deleteAllDownloads())

  const isEmpty = rows.length === 0
  // Swiping deletes rows, so it must not change the tab.
  useEffect(() => navigation.setOptions({swipeEnabled: isEmpty}), [navigation, isEmpty])

  if (isEmpty && !isRead) {
    return (
      <View style={styles.tab}>
        <LateSpinner />
      </View>
    )
  }
  if (isEmpty)
    return (
      <ScrollView style={styles.tab} contentContainerStyle={styles.empty}>
        <NoEntries
          title="Wi-fi, schmi-fi."
          copy="For uninterrupted listening with or without the internet, click the download icon next to an episode or in the menu of an episode page."
          screen={SCREEN_LIBRARY_DOWNLOADS}
          iconStyle={styles.icon}
        />
        <OffsetFooter />
      </ScrollView>
    )
  return (
    <View style={styles.tab}>
      <Toolbar onDeleteAll={deleteAll} />
      <DownloadsList rows={rows} />
    </View>
  )
}

function Toolbar({onDeleteAll}: {onDeleteAll: () => void}) {
  return (
    <View style={styles.pane}>
      <Text textStyle="heading14" style={styles.hint}>
        Swipe Left to Delete a Download
      </Text>
      <TouchableText text="Delete All" textStyle={styles.deleteAll} hitSlop={SLOP} onPress={() => deleteDownloadsAlert(onDeleteAll)} />
    </View>
  )
}

function DownloadsList({rows}: {rows: DownloadedEpisodeItem[]}) {
  const length = ROW_PADDING + ROW_CONTENT * Math.max(1, Math.min(useFontScale(), MAX_FONT_SCALE))
  const swipedRows = useRef(new Map<string, Swiped>())
  const getSwiped = (id: string) => {
    const swiped = swipedRows.current.get(id) ?? {isOpen: false}
    swipedRows.current.set(id, swiped)
    return swiped
  }
  return (
    <FlatList
      data={rows}
      renderItem={({item}) => (
        <View style={{height: length}}>
          <EpisodeRowItem item={item} swiped={getSwiped(item.episodeData.episode.id)} />
        </View>
      )}
      keyExtractor={({episodeData}) => episodeData.episode.id}
      getItemLayout={(_rows, index) => ({length, offset: length * index, index})}
      ListFooterComponent={OffsetFooter}
      initialNumToRender={10}
      windowSize={5}
      showsVerticalScrollIndicator={false}
      bounces={false}
      style={styles.list}
      testID="downloads-list"
    />
  )
}

const SLOP = {top: 10, bottom: 10, left: 10, right: 10}

const styles = StyleSheet.create({
  tab: {flex: 1, backgroundColor: colors.PrimaryBackground},
  empty: {paddingHorizontal: 18},
  icon: {width: 100, height: 100},
  pane: {flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 12, marginVertical: 8, marginHorizontal: 19},
  hint: {flexShrink: 1, color: colors.CloudyBlue},
  deleteAll: {color: colors.LightBlue},
  list: {flex: 1, marginTop: 5},
})
