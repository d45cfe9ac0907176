import {FlatList} from 'react-native'
import {OffsetFooter} from '#/catalogue/OffsetFooter'
import {ITEM_TYPES} from '#/data/content/media'
import type {Results} from '../useSearch'
import {SearchCardCuratedMix} from './SearchCardCuratedMix'
import {SearchCardSeries} from './SearchCardSeries'

type Item = Results['series'][number]

const renderCard = ({item}: {item: Item}) =>
  item.objectType === ITEM_TYPES.CURATED_MIX ? <SearchCardCuratedMix item={item} /> : <SearchCardSeries item={item} />

/** Shows, seasons, playlists and editorial pages. */
export const ShowsList = ({items}: {items: Item[]}) => (
  <FlatList
    data={items}
    renderItem={renderCard}
    keyExtractor={({id, title}) => id ?? title ?? ''}
    initialNumToRender={6}
    windowSize={5}
    ListFooterComponent={OffsetFooter}
    testID="Shows List"
  />
)
