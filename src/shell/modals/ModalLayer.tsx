import {Fragment, type ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {PLAYER_Z_INDICIES} from '#/core/names/zIndex'
import {MODAL_PRIORITY, type ModalEntry} from '#/data/store/slices/modal'
import {colors} from '#/design/tokens/colors'

type ModalLayerProps = {
  modals: Readonly<Record<string, ModalEntry>>
  host: Parameters<NonNullable<ModalEntry['render']>>[0]
  /** Draws what an entry names instead of bringing it along. */
  renderNamed?: (entry: ModalEntry) => ReactNode
}

/** Draws the registered modal above everything else. */
export function ModalLayer({modals, host, renderNamed}: ModalLayerProps) {
  const entries = Object.entries(modals)
  const [key, entry] = entries.find(([, {priority}]) => priority === MODAL_PRIORITY.HIGH) ?? entries[0] ?? []
  if (!entry) return null
  // The key keeps a dialog from taking over the state of the one it displaces.
  if (entry.render) return <Fragment key={key}>{entry.render(host)}</Fragment>
  const content = entry.renderChild ? entry.renderChild() : renderNamed?.(entry)
  if (!content) return null
  return (
    <View key={key} style={[styles.overlay, entry.style]}>
      {content}
    </View>
  )
}

const styles = StyleSheet.create({
  overlay: {
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    left: 0,
    width: '100%',
    height: '100%',
    justifyContent: 'center',
    backgroundColor: colors.Black75,
    zIndex: PLAYER_Z_INDICIES.MODAL,
  },
})
