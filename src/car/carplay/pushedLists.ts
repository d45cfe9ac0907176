import {COLLECTION_TYPE_MIXED_CONTENT} from '#/data/content/collectionTypes'
import {moduleState} from '#/data/session/signOutHooks'
import {appStore} from '#/data/store/store'
import {CarPlay} from '#/platform/carplay/carplay'
import type {CarItem} from '../items'
import {fetchListPage, type ListOfItem} from '../listFetching'
import {CARPLAY_SCREEN_CONTENT_COLLECTION, CARPLAY_SCREEN_CURATED_MIX, CARPLAY_SCREEN_SEASON, CARPLAY_SCREEN_SHOW, ITEM_TYPE} from '../vocabulary'
import {type CarList, createCarList, type FetchPage} from './carList'
import {executeSelectedEpisodeActions} from './nowPlaying'
import {TEMPLATE_PREFIX} from './templates'

// The lists pushed on top of the tabs.

const opened = moduleState('user', (): CarList[] => [])

function push(list: CarList) {
  opened.value.push(list)
  CarPlay.pushTemplate(list.template)
}

/** Call when a tab is visible again: no list is on top of it. */
export const forgetPushedLists = () => {
  opened.value = []
}

export function updateProgressInPushedLists(episodeID: string, percentageCompleted: number) {
  for (const list of opened.value) list.updateProgress(episodeID, percentageCompleted)
}

/** Opens an entry selected in a tab or in a row of Home. */
export function openItem(item: CarItem) {
  if (item.type === ITEM_TYPE.EPISODE) executeSelectedEpisodeActions(item)
  else if (item.items) openRow({...item, items: item.items})
  else openList(item)
}

function openRow({type, text, items}: CarItem & {items: CarItem[]}) {
  const [prefix, screen] =
    type === COLLECTION_TYPE_MIXED_CONTENT ? [TEMPLATE_PREFIX.MIXED, CARPLAY_SCREEN_CONTENT_COLLECTION] : [TEMPLATE_PREFIX.SERIES, CARPLAY_SCREEN_SHOW]
  const list = createCarList({prefix, title: text, screen, select: openItem})
  push(list)
  list.show(items)
}

const SCREENS: Record<string, string> = {[ITEM_TYPE.SEASON]: CARPLAY_SCREEN_SEASON, [ITEM_TYPE.CURATED_MIX]: CARPLAY_SCREEN_CURATED_MIX}

type OpenListOptions = {
  isOverPlayer?: boolean
  /** Fetches the item if it is incomplete; resolves to null on failure. */
  readItem?: () => Promise<ListOfItem | null>
}

/** Opens a show, season or mix. A season opens within its show's list, since CarPlay limits how many templates can be pushed. */
export function openList(item: ListOfItem & {text: string}, {isOverPlayer = false, readItem = async () => item}: OpenListOptions = {}) {
  let restoreShow: (() => void) | null = null
  const pagesOf =
    (read: () => Promise<ListOfItem | null>): FetchPage =>
    async before => {
      const listed = await read()
      return listed && appStore.dispatch(fetchListPage(listed, before))
    }
  const list = createCarList({
    prefix: isOverPlayer ? TEMPLATE_PREFIX.NOWPLAYINGSERIES : TEMPLATE_PREFIX.SERIES,
    title: item.text,
    screen: SCREENS[item.type] ?? CARPLAY_SCREEN_SHOW,
    pageLength: appStore.getState().config.carplay.listCounts?.episodeListCount || 100,
    select(chosen) {
      if (chosen.type === ITEM_TYPE.EPISODE) return executeSelectedEpisodeActions(chosen, {isOverPlayer})
      restoreShow = list.saveState()
      list.load(pagesOf(async () => chosen))
    },
    goBack() {
      const restore = restoreShow
      restoreShow = null
      restore?.()
      return restore !== null
    },
  })
  push(list)
  list.load(pagesOf(readItem))
}
