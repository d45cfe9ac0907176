import type {RefreshControlProps, ViewStyle} from 'react-native'

export type {RefreshControlProps}

/** In points. With an interval of 0 the list doesn't snap, but still reports where it stops. */
export type SnapOptions = {interval: number; align?: 'start' | 'center'; onRest(offset: number): void}
/** `list` contains props for the list, which can't have its own `onLayout`. `item` is the style of each card's root. */
export type Snap = {list: object; item: ViewStyle}
export type UseSnap = (o: SnapOptions) => Snap

/** Returns props for a scroll view. Calls `onPull` when the user pulls it down from its top. */
export type UsePullDown = (onPull: () => void) => object
