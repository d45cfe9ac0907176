import {useRef} from 'react'
import {FlatList, StyleSheet, useWindowDimensions, View} from 'react-native'
import {useAppSelector} from '#/data/store/hooks'
import type {ContentCard} from '#/data/store/slices/brazeContentCards'
import {CARD_DIMENSION} from '../cardSize'
import {useRowOffset} from '../carousels/rowOffset'
import {BrazeContentCard, CARD_INSET} from './BrazeContentCard'

type BrazeContentCardsCarouselProps = {
  contentCards?: readonly ContentCard[]
  /** Part of the test ID. */
  order?: number
  height?: number
  showTopMargin?: boolean
  topMargin?: number
  showBottomMargin?: boolean
  bottomMargin?: number
  marginHorizontal?: number
  verticalInset?: number
  backgroundColor?: string
  zIndex?: number
}

const GAP = CARD_INSET / 2

const renderGap = () => <View style={styles.gap} />

/** A full-width horizontal list of promotional cards. */
export function BrazeContentCardsCarousel({
  contentCards,
  order,
  height = CARD_DIMENSION,
  showTopMargin = false,
  topMargin = 20,
  showBottomMargin = true,
  bottomMargin = 20,
  marginHorizontal = 0,
  verticalInset = 0,
  backgroundColor,
  zIndex = 0,
}: BrazeContentCardsCarouselProps) {
  const {width: windowWidth} = useWindowDimensions()
  const label = useAppSelector(state => state.config.braze_content_cards_label ?? '')
  const list = useRef<FlatList<ContentCard>>(null)
  const rowOffset = useRowOffset(list)
  if (!contentCards?.length) return null

  const width = windowWidth - 2 * CARD_INSET
  const margins = {marginTop: showTopMargin ? topMargin : 0, marginBottom: showBottomMargin ? bottomMargin : 0, marginHorizontal}
  return (
    <View style={[margins, {width: windowWidth, height, paddingVertical: verticalInset, backgroundColor, zIndex}]} testID={`container-${label}-${order}`}>
      <FlatList
        ref={list}
        {...rowOffset}
        horizontal
        data={contentCards}
        renderItem={({item}) => <BrazeContentCard card={item} width={width} />}
        keyExtractor={({id}, index) => id || `Braze-Card${index}`}
        ItemSeparatorComponent={renderGap}
        getItemLayout={(_cards, index) => ({length: windowWidth, offset: (width + GAP) * index, index})}
        initialNumToRender={2}
        maxToRenderPerBatch={4}
        windowSize={5}
        showsHorizontalScrollIndicator={false}
      />
    </View>
  )
}

// The paddings of neighbouring cards overlap, so that the next card is partly visible.
const styles = StyleSheet.create({gap: {width: GAP, marginHorizontal: -CARD_INSET}})
