import {watchSignOut} from '#/data/session/currentUser'
import type {RootState} from '#/data/store/rootReducer'
import {isPlus} from '#/data/store/selectors'
import {appStore} from '#/data/store/store'
import {BrimolaAndroidAuto} from '#/platform/androidAuto/androidAuto'
import {fetchListPage, getChosenSort, type ListOfItem} from '../listFetching'
import {getEmptyMessage} from '../vocabulary'
import {type TreeEvent, toExtras, toMessage, toNode} from './nodes'

const FAILED = 'failed'

/** The user's choices that a list depends on, as a cache key. */
const cacheKeyOf = (state: RootState, list: ListOfItem) => JSON.stringify([getChosenSort(state, list), isPlus(state)])

/** Responds to requests for shows, seasons and mixes, which the car makes page by page. */
export function createPageAnswers() {
  /** The cache key of each list that was sent to the car. */
  const sentKeys = new Map<string, string>()
  return {
    async respond({list, before}: TreeEvent) {
      const hasSignedOut = watchSignOut()
      const key = cacheKeyOf(appStore.getState(), list)
      const page = await appStore.dispatch(fetchListPage(list, before))
      if (hasSignedOut()) return
      if (!before) sentKeys.set(list.id, page ? key : FAILED)
      const children = page?.items.map(toNode) ?? []
      if (!children.length && !before) children.push(toMessage(list.id, getEmptyMessage({isOffline: !page})))
      BrimolaAndroidAuto.addChildrenToId({targetId: list.id, children, concat: Boolean(before), extras: page ? toExtras(list, page) : undefined})
    },
    /** Removes a list that failed to load, or whose sort order the user has changed on the phone. The car then requests it again. */
    removeIfStale(list: ListOfItem) {
      const key = sentKeys.get(list.id)
      if (key === undefined || key === cacheKeyOf(appStore.getState(), list)) return
      sentKeys.delete(list.id)
      BrimolaAndroidAuto.removeChildrenFromId({targetId: list.id})
    },
  }
}
