import {memo} from 'react'
import {StyleSheet, View} from 'react-native'
import {Playlist} from '#/catalogue/featured/Playlist'
import {EVENTS} from '#/data/analytics/events'
import {QUERY_ID_TYPE, setAnalyticsNavigatedToShowPageFrom} from '#/data/analytics/origin'
import {trackEvent} from '#/data/analytics/track'
import {getSearchCardDescription} from '#/data/content/displayTexts'
import {SCREEN_SHOW, TAB_CURATED_MIXES} from '#/data/screens'
import {putSearchHistory} from '#/data/search/searchHistory'
import {useAppDispatch} from '#/data/store/hooks'
import {useIsEntitled} from '#/data/store/useIsEntitled'
import {Text} from '#/design/Text'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import type {CuratedMixResult} from '../records'
import {Description, ResultRow} from './ResultRow'

export const SearchCardCuratedMix = memo(({item}: {item?: CuratedMixResult}) => (item ? <MixCard item={item} /> : null))

function MixCard({item}: {item: CuratedMixResult}) {
  const {objectID: id, objectType, title = '', images, genres, episodeCountFull, seriesIDs, seriesTitles, queryID} = item
  const dispatch = useAppDispatch()
  const {navigate} = useBrimolaNavigation()
  const isEntitled = useIsEntitled()

  // A playlist opens on the page of its first show.
  const seriesID = seriesIDs?.[0]
  const seriesTitle = seriesTitles?.[0]
  const image = images?.[0]?.url ?? ''

  const open = () => {
    const showTypes = (genres ?? []).join(',')
    trackEvent(
      EVENTS.SEARCH_RESULTS_SELECTED,
      {screen_name: 'Search', curatedmix_title: title, search_result_type: objectType, show_types: showTypes},
      QUERY_ID_TYPE.CURATEDMIX,
    )
    dispatch(putSearchHistory({resultType: objectType, id, seriesID, title, image, showTypes, queryID}))
    setAnalyticsNavigatedToShowPageFrom(objectType)
    if (seriesID) navigate(SCREEN_SHOW, {seriesID, defaultTabIndex: TAB_CURATED_MIXES, curatedMixId: id})
  }

  return (
    <ResultRow title={title} titleTestID="search-result-title" image={{uri: image}} imageTestID="search-result-image" onPress={open} testID="curatedmix-result">
      <View style={styles.facts}>
        {seriesTitle && episodeCountFull ? (
          <Text textStyle="bodyMuted14" testID="search-result-subtitle">
            {`${seriesTitle} • ${episodeCountFull} Episodes`}
          </Text>
        ) : null}
        <Playlist />
      </View>
      <Description html={getSearchCardDescription({item, isEntitled})} numberOfLines={3} isWhole testID="search-result-description" />
    </ResultRow>
  )
}

const styles = StyleSheet.create({facts: {flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 8}})
