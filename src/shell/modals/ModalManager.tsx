import type {ComponentType} from 'react'
import {isNoticeEntry} from '#/data/modal/notices'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import type {ModalEntry} from '#/data/store/slices/modal'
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
  return <ModalLayer modals={modals} host={{navigation, dispatch}} renderNamed={renderNotice} />
}
