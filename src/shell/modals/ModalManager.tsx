import {type ComponentType, useEffect} from 'react'
import {isNoticeEntry} from '#/data/modal/notices'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {CLEAR_MODALS, type ModalEntry} from '#/data/store/slices/modal'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {ModalLayer} from './ModalLayer'
import {noticeViews} from './notices'

function renderNotice(entry: ModalEntry) {
  if (!isNoticeEntry(entry)) return null
  const Notice = noticeViews[entry.notice] as ComponentType<object>
  return <Notice {...entry.props} />
}

export function ModalManager() {
  const modals = useAppSelector(state => state.modal.modals)
  const navigation = useBrimolaNavigation()
  const dispatch = useAppDispatch()
  // Android may recreate all screens. A modal belongs to a screen that is then gone.
  useEffect(() => () => void dispatch({type: CLEAR_MODALS}), [dispatch])
  return <ModalLayer modals={modals} host={{navigation, dispatch}} renderNamed={renderNotice} />
}
