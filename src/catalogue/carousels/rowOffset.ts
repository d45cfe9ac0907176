import {createContext, type RefObject, useContext, useRef} from 'react'
import type {FlatList, NativeScrollEvent, NativeSyntheticEvent} from 'react-native'

/** How far a row has been scrolled sideways, kept outside the row: a long list takes away rows that are out of view. */
export const RowOffsetContext = createContext<{x: number} | null>(null)

/** For the screen with such a list: the offset of each row, by its id. */
export function createRowOffsets() {
  const offsets = new Map<string, {x: number}>()
  return (row: string) => {
    const offset = offsets.get(row) ?? {x: 0}
    offsets.set(row, offset)
    return offset
  }
}

/** Properties for the horizontal list of such a row, which is back where it was when it is rendered again. */
export function useRowOffset<Item>(list: RefObject<FlatList<Item> | null>) {
  const kept = useContext(RowOffsetContext)
  const isRestored = useRef(!kept?.x)
  if (!kept) return undefined
  return {
    onScroll({nativeEvent: {contentOffset, layoutMeasurement}}: NativeSyntheticEvent<NativeScrollEvent>) {
      // A browser says of a row on a hidden tab that it is at its beginning.
      if (isRestored.current && layoutMeasurement.width > 0) kept.x = contentOffset.x
    },
    onContentSizeChange(width: number) {
      // Placeholders are fewer than the cards that follow them.
      if (isRestored.current || width <= kept.x) return
      isRestored.current = true
      list.current?.scrollToOffset({offset: kept.x, animated: false})
    },
  }
}
