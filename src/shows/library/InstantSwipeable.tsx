import {type ReactNode, useState} from 'react'
import {Animated, PanResponder, StyleSheet, View} from 'react-native'
import {startAnimationWithTiming} from '#/design/animations'

/** Whether a row is swiped open. A long list makes the row's view anew each time it comes into sight, and keeps this meanwhile. */
export type Swiped = {isOpen: boolean}

const ACTION_WIDTH = 75
const SETTLE_MS = 150
/** Points after which a finger is swiping, not pressing. */
const START = 8

const placeOf = (isOpen: boolean) => (isOpen ? -ACTION_WIDTH : 0)

type Controls = {open(): void; close(): void}
type InstantSwipeableProps = {
  swiped: Swiped
  /** Draws what lies under the right end of the row. */
  renderAction(controls: Controls): ReactNode
  children: ReactNode
}

/** A row that gives way to the left. However short the swipe, it opens. */
export function InstantSwipeable({swiped, renderAction, children}: InstantSwipeableProps) {
  const [isSwiping, setIsSwiping] = useState(false)
  const [{x, handlers, open, close}] = useState(() => createSwipe(swiped, setIsSwiping))
  return (
    <View style={styles.row} testID="swipable">
      <View style={styles.action}>{renderAction({open, close})}</View>
      <Animated.View style={[styles.content, {transform: [{translateX: x}]}]} {...handlers}>
        {/* A mouse that lets go would press what lies under it. */}
        <View style={[styles.content, isSwiping && styles.untouchable]}>{children}</View>
      </Animated.View>
    </View>
  )
}

function createSwipe(swiped: Swiped, setIsSwiping: (isSwiping: boolean) => void) {
  const x = new Animated.Value(placeOf(swiped.isOpen))
  const settle = (isOpen: boolean) => {
    swiped.isOpen = isOpen
    startAnimationWithTiming(x, {toValue: placeOf(isOpen), duration: SETTLE_MS})
  }
  const letGo = (dx: number) => {
    settle(dx < 0)
    setTimeout(() => setIsSwiping(false), 0)
  }
  const {panHandlers} = PanResponder.create({
    // A closed row leaves swipes to the right to others, and all of them leave the list its scrolling.
    onMoveShouldSetPanResponder: (_event, {dx, dy}) => Math.abs(dx) > START && Math.abs(dx) > 2 * Math.abs(dy) && (dx < 0 || swiped.isOpen),
    onPanResponderMove: (_event, {dx}) => x.setValue(Math.min(0, Math.max(-ACTION_WIDTH, placeOf(swiped.isOpen) + dx))),
    onPanResponderGrant: () => setIsSwiping(true),
    onPanResponderRelease: (_event, {dx}) => letGo(dx),
    onPanResponderTerminate: (_event, {dx}) => letGo(dx),
    onPanResponderTerminationRequest: () => false,
  })
  return {
    x,
    handlers: panHandlers,
    open: () => settle(true),
    /** At once: the row may be about to go. */
    close() {
      swiped.isOpen = false
      x.setValue(0)
    },
  }
}

const styles = StyleSheet.create({
  row: {flex: 1, overflow: 'hidden'},
  action: {position: 'absolute', top: 0, right: 0, bottom: 0, width: ACTION_WIDTH},
  content: {flex: 1},
  untouchable: {pointerEvents: 'none'},
})
