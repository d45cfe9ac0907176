import {createContext, type RefObject, useContext, useRef} from 'react'
import type {FlatList, NativeScrollEvent, NativeSyntheticEvent} from 'react-native'

/** A row's horizontal scroll offset. Stored outside the row because a virtualized list unmounts rows that are out of view. */
export const RowOffsetContext = createContext<{x: number} | null>(null)

/** For the screen with the list: returns the stored offset of a row by its id. */
export function createRowOffsets() {
  const offsets = new Map<string, {x: number}>()
  return (row: string) => {
    const offset = offsets.get(row) ?? {x: 0}
    offsets.set(row, offset)
    return offset
  }
}

/** Props for the row's horizontal list, which restore its scroll offset when it is mounted again. */
export function useRowOffset<Item>(list: RefObject<FlatList<Item> | null>) {
  const stored = useContext(RowOffsetContext)
  const isRestored = useRef(!stored?.x)
  if (!stored) return undefined
  return {
    onScroll({nativeEvent: {contentOffset, layoutMeasurement}}: NativeSyntheticEvent<NativeScrollEvent>) {
      // In a hidden tab, a browser reports a width and an offset of 0.
      if (isRestored.current && layoutMeasurement.width > 0) stored.x = contentOffset.x
    },
    onContentSizeChange(width: number) {
      // The placeholders are too narrow to scroll that far, so wait for the cards.
      if (isRestored.current || width <= stored.x) return
      isRestored.current = true
      list.current?.scrollToOffset({offset: stored.x, animated: false})
    },
  }
}
