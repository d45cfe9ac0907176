import {FlatList, StyleSheet, View} from 'react-native'
import {OffsetFooter} from '#/catalogue/OffsetFooter'
import {getURI} from '#/core/values'
import {deleteAllSearchHistory} from '#/data/search/searchHistory'
import {useAppDispatch} from '#/data/store/hooks'
import type {SearchHistoryEntry, SearchHistoryItem} from '#/data/store/slices/search'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {TouchableText} from '#/design/primitives/TouchableText'
import {Text} from '#/design/Text'
import {SearchCard} from './SearchCard'
import {useOpenRecent} from './useOpenRecent'

const KINDS: Record<SearchHistoryItem['resultType'], string> = {series: 'Show', episode: 'Episode', season: 'Season', curatedmix: 'Playlist'}

/** Search results that the user opened recently. */
export function RecentList({results = []}: {results?: SearchHistoryEntry[]}) {
  const dispatch = useAppDispatch()
  const open = useOpenRecent()
  return (
    <View style={styles.screen}>
      <View style={styles.header}>
        <Text textStyle="heading20" accessibilityRole={AccessibilityRole.HEADER} testID="Recent">
          Recent
        </Text>
        <TouchableText text="Clear" onPress={() => dispatch(deleteAllSearchHistory())} containerStyle={styles.clear} />
      </View>
      <FlatList
        data={results}
        renderItem={({item: {data}}) => (
          <SearchCard id={data.id} title={data.title} subtitle={KINDS[data.resultType]} image={getURI(data.image)} showRemoveIcon onPress={() => open(data)} />
        )}
        keyExtractor={({data}) => data.seasonID ?? data.id}
        ListFooterComponent={OffsetFooter}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="on-drag"
        testID="Recent Results"
      />
    </View>
  )
}

const styles = StyleSheet.create({
  screen: {flex: 1, paddingHorizontal: 20},
  header: {flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between'},
  clear: {paddingVertical: 10},
})
