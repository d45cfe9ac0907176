import {type ReactNode, useState} from 'react'
import {Animated, PanResponder, StyleSheet, View} from 'react-native'
import {startAnimationWithTiming} from '#/design/animations'

/** Whether a row is swiped open. Stored outside the row, because a long list unmounts rows that scroll out of view. */
export type Swiped = {isOpen: boolean}

const ACTION_WIDTH = 75
const SETTLE_MS = 150
/** Distance after which a touch counts as a swipe, not a press. */
const SWIPE_THRESHOLD = 8

const getOffset = (isOpen: boolean) => (isOpen ? -ACTION_WIDTH : 0)

type Controls = {open(): void; close(): void}
type InstantSwipeableProps = {
  swiped: Swiped
  /** Renders the action behind the right end of the row. */
  renderAction(controls: Controls): ReactNode
  children: ReactNode
}

/** A row that reveals an action when swiped left. Even a short swipe opens it fully. */
export function InstantSwipeable({swiped, renderAction, children}: InstantSwipeableProps) {
  const [isSwiping, setIsSwiping] = useState(false)
  const [{x, handlers, open, close}] = useState(() => createSwipe(swiped, setIsSwiping))
  return (
    <View style={styles.row} testID="swipable">
      <View style={styles.action}>{renderAction({open, close})}</View>
      <Animated.View style={[styles.content, {transform: [{translateX: x}]}]} {...handlers}>
        {/* Without this, releasing the mouse after a swipe would press the row. */}
        <View style={[styles.content, isSwiping && styles.untouchable]}>{children}</View>
      </Animated.View>
    </View>
  )
}

function createSwipe(swiped: Swiped, setIsSwiping: (isSwiping: boolean) => void) {
  const x = new Animated.Value(getOffset(swiped.isOpen))
  const animateTo = (isOpen: boolean) => {
    swiped.isOpen = isOpen
    startAnimationWithTiming(x, {toValue: getOffset(isOpen), duration: SETTLE_MS})
  }
  const handleRelease = (dx: number) => {
    animateTo(dx < 0)
    setTimeout(() => setIsSwiping(false), 0)
  }
  const {panHandlers} = PanResponder.create({
    // Ignore vertical scrolling, and swipes to the right on a closed row.
    onMoveShouldSetPanResponder: (_event, {dx, dy}) => Math.abs(dx) > SWIPE_THRESHOLD && Math.abs(dx) > 2 * Math.abs(dy) && (dx < 0 || swiped.isOpen),
    onPanResponderMove: (_event, {dx}) => x.setValue(Math.min(0, Math.max(-ACTION_WIDTH, getOffset(swiped.isOpen) + dx))),
    onPanResponderGrant: () => setIsSwiping(true),
    onPanResponderRelease: (_event, {dx}) => handleRelease(dx),
    onPanResponderTerminate: (_event, {dx}) => handleRelease(dx),
    onPanResponderTerminationRequest: () => false,
  })
  return {
    x,
    handlers: panHandlers,
    open: () => animateTo(true),
    /** Without animation, as the row may be about to unmount. */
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
