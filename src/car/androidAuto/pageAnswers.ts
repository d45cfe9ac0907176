import {watchSignOut} from '#/data/session/currentUser'
import type {RootState} from '#/data/store/rootReducer'
import {isPlus} from '#/data/store/selectors'
import {appStore} from '#/data/store/store'
import {BrimolaAndroidAuto} from '#/platform/androidAuto/androidAuto'
import {fetchListPage, getChosenSort, type ListOfItem} from '../listFetching'
import {getEmptyMessage} from '../vocabulary'
import {type TreeEvent, toExtras, toMessage, toNode} from './nodes'

const FAILED = 'failed'

/** All that the listener can change about a list. */
const viewOf = (state: RootState, list: ListOfItem) => JSON.stringify([getChosenSort(state, list), isPlus(state)])

/** Shows, seasons and mixes, which the car asks for page by page. */
export function createPageAnswers() {
  /** How each list looked that the car has. */
  const views = new Map<string, string>()
  return {
    async answer({list, before}: TreeEvent) {
      const hasLeft = watchSignOut()
      const view = viewOf(appStore.getState(), list)
      const page = await appStore.dispatch(fetchListPage(list, before))
      if (hasLeft()) return
      if (!before) views.set(list.id, page ? view : FAILED)
      const children = page?.items.map(toNode) ?? []
      if (!children.length && !before) children.push(toMessage(list.id, getEmptyMessage({isOffline: !page})))
      BrimolaAndroidAuto.addChildrenToId({targetId: list.id, children, concat: Boolean(before), extras: page ? toExtras(list, page) : undefined})
    },
    /** A list that could not be had, or that the listener has sorted anew on the phone, is asked for again when it is opened. */
    renewOutdated(list: ListOfItem) {
      const view = views.get(list.id)
      if (view === undefined || view === viewOf(appStore.getState(), list)) return
      views.delete(list.id)
      BrimolaAndroidAuto.removeChildrenFromId({targetId: list.id})
    },
  }
}
