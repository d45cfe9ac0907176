import {useIsFocused} from '@react-navigation/native'
import {memo, useCallback, useState} from 'react'
import {FlatList, StyleSheet, useWindowDimensions} from 'react-native'
import {CannotLoad} from '#/catalogue/CannotLoad'
import {OffsetFooter} from '#/catalogue/OffsetFooter'
import type {DiscoveryScreen} from '#/data/content/records'
import {useAsyncData} from '#/data/hooks/useAsyncData'
import {Loader} from '#/design/primitives/Loader'
import {DiscoveryCollectionTile} from '../DiscoveryCollectionTile'
import {SearchCards} from '../SearchCards'
import {getDiscoveryCollection, inOrder} from './discovery'

const MAX_TILES = 20
const MARGIN = 20
const GAP = 16

async function fetchTiles() {
  const collections = await getDiscoveryCollection()
  return collections && inOrder(collections, 'Discovery').slice(0, MAX_TILES)
}

const Footer = () => (
  <>
    <SearchCards marginHorizontal={-MARGIN} />
    <OffsetFooter />
  </>
)

/** Editorial collections, shown until the user searches. */
export const DiscoveryGrid = memo(function DiscoveryGrid() {
  const {width} = useWindowDimensions()
  // The tab is mounted on app start, but most users never open it: fetch on first focus.
  const isFocused = useIsFocused()
  const [wasSeen, setWasSeen] = useState(isFocused)
  if (isFocused && !wasSeen) setWasSeen(true)
  const {data: tiles, retry} = useAsyncData(wasSeen ? fetchTiles : null)

  const tileWidth = (width - 2 * MARGIN - GAP) / 2
  const renderTile = useCallback(
    ({item, index}: {item: DiscoveryScreen; index: number}) => <DiscoveryCollectionTile item={item} index={index} width={tileWidth} />,
    [tileWidth],
  )
  if (tiles === undefined) return <Loader />
  if (tiles === null) return <CannotLoad onRetry={retry} />
  return (
    <FlatList
      data={tiles}
      renderItem={renderTile}
      keyExtractor={({id}) => id}
      numColumns={2}
      ListFooterComponent={Footer}
      contentContainerStyle={styles.content}
      columnWrapperStyle={styles.line}
    />
  )
})

const styles = StyleSheet.create({
  content: {paddingHorizontal: MARGIN, paddingTop: 8},
  line: {marginBottom: GAP},
})
