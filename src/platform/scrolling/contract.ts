import type {RefreshControlProps, ViewStyle} from 'react-native'

export type {RefreshControlProps}

/** In points. Without an interval the list only tells where it comes to rest. */
export type SnapOptions = {interval: number; align?: 'start' | 'center'; onRest(offset: number): void}
/** `list` is spread on the list (it takes no `onLayout` of its own beside it), `item` is the style of each card's root. */
export type Snap = {list: object; item: ViewStyle}
export type UseSnap = (o: SnapOptions) => Snap

/** Spread on a scroll view: it was pulled down from its top. */
export type UsePullDown = (onPull: () => void) => object
