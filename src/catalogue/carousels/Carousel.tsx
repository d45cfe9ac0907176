import {memo, type ReactElement, useRef, useState} from 'react'
import {FlatList, type StyleProp, StyleSheet, useWindowDimensions, View, type ViewStyle} from 'react-native'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text} from '#/design/Text'
import {phone} from '#/platform/phone/phone'
import {CARD_DIMENSION, CARD_MARGIN} from '../cardSize'
import {useRowOffset} from './rowOffset'

export type CarouselCard<Item> = {
  item: Item
  index: number
  /** The row's heading. */
  shelfName: string
  /** The row's index on its screen. */
  itemRowIndex: number
}

type CarouselProps<Item> = {
  heading?: string
  items?: readonly Item[] | null
  renderItem?: (card: CarouselCard<Item>) => ReactElement | null
  rowIndex?: number
  containerStyle?: StyleProp<ViewStyle>
  /** For the scrolling content. */
  scrollViewStyle?: StyleProp<ViewStyle>
}

const ITEM_LENGTH = CARD_DIMENSION + CARD_MARGIN
const itemLayout = (_items: unknown, index: number) => ({length: ITEM_LENGTH, offset: ITEM_LENGTH * index, index})

function TitledList<Item extends {id?: string | null}>({
  heading = '',
  items,
  renderItem = () => null,
  rowIndex = 0,
  containerStyle,
  scrollViewStyle,
}: CarouselProps<Item>) {
  const {width} = useWindowDimensions()
  const list = useRef<FlatList<Item>>(null)
  const rowOffset = useRowOffset(list)
  const [wasDragged, setWasDragged] = useState(false)
  return (
    <View style={containerStyle} testID={`container-${heading}`}>
      <Text textStyle="heading20" style={styles.heading} accessibilityRole={AccessibilityRole.HEADER} testID={heading}>
        {heading}
      </Text>
      <FlatList
        ref={list}
        {...rowOffset}
        horizontal
        data={items ?? undefined}
        renderItem={({item, index}) => renderItem({item, index, shelfName: heading, itemRowIndex: rowIndex})}
        keyExtractor={(item, index) => item.id ?? `${rowIndex}-${index}`}
        getItemLayout={itemLayout}
        initialNumToRender={4}
        maxToRenderPerBatch={4}
        // Render fewer cards until the user scrolls.
        windowSize={wasDragged ? 5 : 3}
        onScrollBeginDrag={() => setWasDragged(true)}
        removeClippedSubviews={phone.os === 'android'}
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={[styles.content, {minWidth: width}, scrollViewStyle]}
      />
    </View>
  )
}

/** A horizontal list of cards with a heading. */
export const Carousel = memo(TitledList) as typeof TitledList

const styles = StyleSheet.create({
  heading: {marginLeft: 20},
  content: {paddingHorizontal: 20},
})
