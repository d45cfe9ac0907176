import {type ReactNode, useEffect, useMemo, useRef} from 'react'
import {StyleSheet, View} from 'react-native'
import {PLAYER_Z_INDICIES} from '#/core/names/zIndex'
import {ModalContext, type ModalHost} from '#/data/modal/ModalContext'
import {removeModal} from '#/data/modal/modal'
import type {AsyncAction} from '#/data/store/rootReducer'
import {LET_GO_MODAL, type ModalEntry, selectIsModalOpen} from '#/data/store/slices/modal'
import {SecondPressShield} from '#/design/SecondPressShield'
import {colors} from '#/design/tokens/colors'
import {phone} from '#/platform/phone/phone'

type ModalLayerProps = {
  modals: Readonly<Record<string, ModalEntry>>
  host: Parameters<NonNullable<ModalEntry['render']>>[0]
  /** Draws what an entry names instead of bringing it along. */
  renderNamed?: (entry: ModalEntry) => ReactNode
}

/** Draws the registered modal above everything else. */
export function ModalLayer({modals, ...rest}: ModalLayerProps) {
  const [name, entry] = Object.entries(modals)[0] ?? []
  // Each opening is a modal of its own, which takes over no state of the one it displaces.
  return name && entry ? <OpenModal key={entry.id ?? name} name={name} entry={entry} {...rest} /> : null
}

function OpenModal({name, entry, host, renderNamed}: Omit<ModalLayerProps, 'modals'> & {name: string; entry: ModalEntry}) {
  const own = useModalHost({name, id: entry.id, dispatch: host.dispatch})
  const content = entry.render ? entry.render(host) : entry.renderChild ? entry.renderChild() : renderNamed?.(entry)
  if (!content) return null
  return (
    <ModalContext value={own}>
      {entry.render ? (
        content
      ) : (
        <View accessibilityViewIsModal={!entry.isLeaving} style={[styles.overlay, entry.style]}>
          {content}
          <SecondPressShield isOnTop={!entry.isLeaving} />
        </View>
      )}
    </ModalContext>
  )
}

/** On its way out a modal leaves the back key to what lies below. */
const closeByKey =
  (close: () => void): AsyncAction<boolean> =>
  (_dispatch, getState) => {
    const isOpen = selectIsModalOpen(getState())
    if (isOpen) close()
    return isOpen
  }

/** What lies on top answers the back key. The player, below, was there before it and is asked after it. */
function useModalHost({name, id, dispatch}: {name: string; id?: number} & Pick<ModalLayerProps['host'], 'dispatch'>) {
  const answer = useRef<() => void>(undefined)
  const own = useMemo<ModalHost>(
    () => ({
      remove: () => dispatch(removeModal(name, id)),
      letGo: () => id !== undefined && dispatch({type: LET_GO_MODAL, payload: {id}}),
      onBack(closeOwnWay) {
        answer.current = closeOwnWay
        return () => {
          if (answer.current === closeOwnWay) answer.current = undefined
        }
      },
    }),
    [name, id, dispatch],
  )
  useEffect(() => phone.onBack(() => dispatch(closeByKey(answer.current ?? own.remove))), [own, dispatch])
  return own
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
