import {type ReactNode, useEffect, useMemo, useRef} from 'react'
import {StyleSheet, View} from 'react-native'
import {PLAYER_Z_INDICIES} from '#/core/names/zIndex'
import {ModalContext, type ModalHost} from '#/data/modal/ModalContext'
import {removeModal} from '#/data/modal/modal'
import type {AppThunk} from '#/data/store/rootReducer'
import {type ModalEntry, START_CLOSING_MODAL, selectIsModalOpen} from '#/data/store/slices/modal'
import {SecondPressShield} from '#/design/SecondPressShield'
import {colors} from '#/design/tokens/colors'
import {phone} from '#/platform/phone/phone'

type ModalLayerProps = {
  modals: Readonly<Record<string, ModalEntry>>
  host: Parameters<NonNullable<ModalEntry['render']>>[0]
  /** Renders entries that have no render function, by their name. */
  renderNamed?: (entry: ModalEntry) => ReactNode
}

/** Renders the open modal above everything else. */
export function ModalLayer({modals, ...rest}: ModalLayerProps) {
  const [name, entry] = Object.entries(modals)[0] ?? []
  // A key for each opening, so that a modal does not inherit the state of the one it replaces.
  return name && entry ? <OpenModal key={entry.id ?? name} name={name} entry={entry} {...rest} /> : null
}

function OpenModal({name, entry, host, renderNamed}: Omit<ModalLayerProps, 'modals'> & {name: string; entry: ModalEntry}) {
  const modalHost = useModalHost({name, id: entry.id, dispatch: host.dispatch})
  const content = entry.render ? entry.render(host) : entry.renderChild ? entry.renderChild() : renderNamed?.(entry)
  if (!content) return null
  return (
    <ModalContext value={modalHost}>
      {entry.render ? (
        content
      ) : (
        <View accessibilityViewIsModal={!entry.isClosing} style={[styles.overlay, entry.style]}>
          {content}
          <SecondPressShield isOnTop={!entry.isClosing} />
        </View>
      )}
    </ModalContext>
  )
}

/** Ignored while the modal animates out, so that the back button reaches what is below. */
const handleBackPress =
  (close: () => void): AppThunk<boolean> =>
  (_dispatch, getState) => {
    const isOpen = selectIsModalOpen(getState())
    if (isOpen) close()
    return isOpen
  }

/** Closes the modal on Android's back button. Handlers run newest first, so the player below comes after the modal. */
function useModalHost({name, id, dispatch}: {name: string; id?: number} & Pick<ModalLayerProps['host'], 'dispatch'>) {
  const backHandler = useRef<() => void>(undefined)
  const modalHost = useMemo<ModalHost>(
    () => ({
      remove: () => dispatch(removeModal(name, id)),
      startClosing: () => id !== undefined && dispatch({type: START_CLOSING_MODAL, payload: {id}}),
      onBack(close) {
        backHandler.current = close
        return () => {
          if (backHandler.current === close) backHandler.current = undefined
        }
      },
    }),
    [name, id, dispatch],
  )
  useEffect(() => phone.onBack(() => dispatch(handleBackPress(backHandler.current ?? modalHost.remove))), [modalHost, dispatch])
  return modalHost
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
