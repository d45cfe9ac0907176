import {COLLECTION_TYPE_MIXED_CONTENT} from '#/data/content/collectionTypes'
import {moduleState} from '#/data/session/signOutHooks'
import {appStore} from '#/data/store/store'
import {CarPlay} from '#/platform/carplay/carplay'
import type {CarItem} from '../items'
import {fetchListPage, type ListOfItem} from '../listFetching'
import {
  CARPLAY_SCREEN_CONTENT_COLLECTION,
  CARPLAY_SCREEN_CURATED_MIX,
  CARPLAY_SCREEN_SEASON,
  CARPLAY_SCREEN_SHOW,
  ITEM_TYPE,
  TEMPLATE_PREFIX,
} from '../vocabulary'
import {type AskForPage, type CarList, createCarList} from './carList'
import {executeSelectedEpisodeActions} from './nowPlaying'

// The lists that lie over the tabs.

const opened = moduleState('user', (): CarList[] => [])

function push(list: CarList) {
  opened.value.push(list)
  CarPlay.pushTemplate(list.template)
}

/** A tab is in view again: nothing lies over it. */
export const forgetPushedLists = () => {
  opened.value = []
}

export function noteProgressInPushedLists(episodeID: string, percentageCompleted: number) {
  for (const list of opened.value) list.noteProgress(episodeID, percentageCompleted)
}

/** Whatever is chosen in a tab or in a row of Home. */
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
  /** Reads what is not known of the item yet; null when that fails. */
  readItem?: () => Promise<ListOfItem | null>
}

/** A show, a season or a mix. Seasons open within their show's list: the head unit allows few lists upon each other. */
export function openList(item: ListOfItem & {text: string}, {isOverPlayer = false, readItem = async () => item}: OpenListOptions = {}) {
  let leaveSeason: (() => void) | null = null
  const pagesOf =
    (read: () => Promise<ListOfItem | null>): AskForPage =>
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
      leaveSeason = list.keepPlace()
      list.load(pagesOf(async () => chosen))
    },
    goBack() {
      const leave = leaveSeason
      leaveSeason = null
      leave?.()
      return leave !== null
    },
  })
  push(list)
  list.load(pagesOf(readItem))
}
