import {useEffect} from 'react'
import {ENABLE_DEV_MENU} from '#/core/env'
import {DEV_MENU_MODAL_KEY} from '#/core/names/modalKeys'
import {removeModal, setModal} from '#/data/modal/modal'
import {useAppDispatch} from '#/data/store/hooks'
import type {AppThunk} from '#/data/store/rootReducer'
import {phone} from '#/platform/phone/phone'
import {loadedView} from '../navigation/loadedView'
import {DEV_MENU_TITLE} from './title'

const DevMenu = loadedView(async () => (await import('../navigation/later')).DevMenu)

const toggle: AppThunk = (dispatch, getState) => {
  const {modal, startup} = getState()
  if (DEV_MENU_MODAL_KEY in modal.modals) dispatch(removeModal(DEV_MENU_MODAL_KEY))
  else if (startup.showAuthenticatedNavigationStack) dispatch(setModal(DEV_MENU_MODAL_KEY, {renderChild: () => <DevMenu />}))
}

/** Adds our dev menu to React Native's. */
function useDevMenu() {
  const dispatch = useAppDispatch()
  useEffect(() => {
    if (ENABLE_DEV_MENU) phone.addDevMenuItem(DEV_MENU_TITLE, () => dispatch(toggle))
  }, [dispatch])
}

export function DevMenuModal() {
  useDevMenu()
  return null
}
