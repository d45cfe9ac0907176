import {FILTER, type SeriesSortFilter, SORT} from '#/data/content/episodeLists'
import {BrimolaAndroidAuto} from '#/platform/androidAuto/androidAuto'
import type {AndroidAutoItem} from '#/platform/androidAuto/contract'
import type {CarItem} from '../items'
import type {ListOfItem, ListPage} from '../listFetching'
import {type EmptyMessage, ITEM_TYPE} from '../vocabulary'

// Converts entries to nodes of the browse tree, and reads the events that the car sends for them.

export function toNode({id, type, text, detailText, imageUrl, seriesId, order, ...item}: CarItem): AndroidAutoItem {
  const {BROWSABLE, PLAYABLE} = BrimolaAndroidAuto.getConstants()
  const node = {id, title: text, subtitle: detailText, uri: imageUrl}
  if (type !== ITEM_TYPE.EPISODE) return {...node, flag: BROWSABLE, extras: {type, seriesId, order, seriesUri: imageUrl}}
  const {percentComplete, isDownload = false, isFromDownloads = false, curatedMixId} = item
  return {...node, flag: PLAYABLE, extras: {type, percentComplete, isDownload, itemToGenerateDownloadPlaylist: isFromDownloads, curatedMixId}}
}

const MESSAGE = 'message'

/** Android Auto cannot show text in an empty list, so the message is sent as an entry that does nothing. */
export function toMessage(listId: string, {title, subtitle}: EmptyMessage): AndroidAutoItem {
  const texts = title ? {title, subtitle} : {title: subtitle}
  return {id: `${MESSAGE}-${listId}`, ...texts, flag: BrimolaAndroidAuto.getConstants().PLAYABLE, extras: {type: MESSAGE}}
}

/** The list's state, which the car sends back with the request for the next page. */
export const toExtras = ({type, seriesId, order, imageUrl}: ListOfItem, {nextToken, total, sort, seriesTitle}: ListPage) => ({
  type,
  seriesId,
  order,
  seriesUri: imageUrl,
  nextToken,
  total,
  sortBy: sort?.[SORT],
  filterBy: sort?.[FILTER],
  seriesTitle,
})

type Payload = Record<string, unknown>
const textOf = (value: unknown) => (typeof value === 'string' && value ? value : undefined)

export type TreeEvent = {
  mode?: string
  list: ListOfItem
  /** 0 for the first page. */
  curPage: number
  before?: Pick<ListPage, 'nextToken' | 'sort'>
}

export function readTreeEvent(payload: Payload): TreeEvent {
  const {type, id, seriesId, order, seriesUri, nextToken, sortBy, filterBy} = Object.fromEntries(
    ['type', 'id', 'seriesId', 'order', 'seriesUri', 'nextToken', 'sortBy', 'filterBy'].map(name => [name, textOf(payload[name])]),
  )
  const sort = sortBy || filterBy ? ({[SORT]: sortBy, [FILTER]: filterBy} as SeriesSortFilter) : undefined
  return {
    mode: textOf(payload.mode),
    list: {type: type ?? '', id: id ?? type ?? '', seriesId, order, imageUrl: seriesUri},
    curPage: Number(payload.curPage) || 0,
    before: nextToken ? {nextToken, sort} : undefined,
  }
}

export const readChosenEpisode = (payload: Payload): Pick<CarItem, 'id' | 'isFromDownloads' | 'curatedMixId'> & {type?: string} => ({
  type: textOf(payload.type),
  id: textOf(payload.id) ?? '',
  isFromDownloads: payload.itemToGenerateDownloadPlaylist === true,
  curatedMixId: textOf(payload.curatedMixId),
})
