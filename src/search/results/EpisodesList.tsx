import {FlatList} from 'react-native'
import {OffsetFooter} from '#/design/catalogue/OffsetFooter'
import type {EpisodeResult} from '../records'
import {SearchCardEpisode} from './SearchCardEpisode'

const drawItem = ({item}: {item: EpisodeResult}) => <SearchCardEpisode item={item} />

export const EpisodesList = ({items}: {items: EpisodeResult[]}) => (
  <FlatList
    data={items}
    renderItem={drawItem}
    keyExtractor={({id}) => id}
    initialNumToRender={6}
    windowSize={5}
    ListFooterComponent={OffsetFooter}
    testID="Episodes List"
  />
)
