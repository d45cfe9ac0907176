import {FlatList, StyleSheet} from 'react-native'
import {OffsetFooter} from '#/catalogue/OffsetFooter'
import type {EpisodeResult} from '../records'
import {SearchCardEpisode} from './SearchCardEpisode'

const renderCard = ({item}: {item: EpisodeResult}) => <SearchCardEpisode item={item} />

export const EpisodesList = ({items}: {items: EpisodeResult[]}) => (
  <FlatList
    data={items}
    renderItem={renderCard}
    keyExtractor={({id}) => id}
    initialNumToRender={6}
    windowSize={5}
    ListFooterComponent={OffsetFooter}
    contentContainerStyle={styles.content}
    testID="Episodes List"
  />
)

// The `Playing` icon overlaps the top of its row.
const styles = StyleSheet.create({content: {paddingTop: 4}})
