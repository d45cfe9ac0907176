import {carplay as builtIn} from '#/core/config/texts'
import {appStore} from '#/data/store/store'
import {setCurrentCarPlayScreen} from '#/navigation/currentScreen'
import {latestOnly} from '#/platform/async/staleResponses'
import {CarPlay, ListTemplate, rowImage} from '#/platform/carplay/carplay'
import type {Row} from '#/platform/carplay/contract'
import {type CarItem, withProgress} from '../items'
import type {ListPage} from '../listFetching'
import {type EmptyMessage, generateCarPlayId, getEmptyMessage, ITEM_TYPE, LIST_IMAGE_ROW_TITLE} from '../vocabulary'
import {cutPage} from './paging'

// A list on the head unit, with as many pages as it takes.

const LOAD_MORE = 'LOAD_MORE'
const LOAD_PREVIOUS = 'LOAD_PREVIOUS'
const RESET_FILTER = 'RESET_FILTER'
const TRY_AGAIN = 'TRY_AGAIN'

const NOT_AVAILABLE = getEmptyMessage({isOffline: true}).title

type CarRow = Row & CarItem & {accessoryType: 0 | 1}

/** Gives the page after the one given, null when it cannot be had. */
export type AskForPage = (before?: ListPage) => Promise<ListPage | null>

type Options = {
  prefix: string
  title: string
  /** Recorded whenever the list comes into view. */
  screen?: string
  select(item: CarItem): void
  /** Rows on a page, when the head unit would take more. */
  pageLength?: number
  tab?: {label: string; tabSymbol: string}
  message?: EmptyMessage
  onAppear?(): void
  /** Goes back within the list; false when the list itself is to be left. */
  goBack?(): boolean
}

const pictureOf = (url?: string) => (url ? rowImage(url.startsWith('/') ? `file://${url}` : url) : undefined)

/** What stands side by side in an image row can be chosen like a row of its own. It is laid over that row, whose `items` it must not keep. */
const imagesOf = (items: readonly CarItem[]) => ({
  listType: 'ListImageRowItem' as const,
  listImageRowImages: items.map(({imageUrl}) => ({image: pictureOf(imageUrl)})),
  metadata: items.map(item => ({items: undefined, ...item})),
})

const toRow = (item: CarItem): CarRow => ({
  ...item,
  image: pictureOf(item.imageUrl),
  accessoryType: item.type === ITEM_TYPE.EPISODE ? 0 : 1,
  ...(item.items && item.text === LIST_IMAGE_ROW_TITLE && imagesOf(item.items)),
})

const specialRow = (id: string, text: string, detailText = ''): CarRow => ({id, type: '', text, detailText, accessoryType: 0})

const variants = ({title, subtitle}: EmptyMessage) => ({emptyViewTitleVariants: title ? [title] : [], emptyViewSubtitleVariants: [subtitle]})

export type CarList = ReturnType<typeof createCarList>

export function createCarList({prefix, title, screen, select, pageLength = Number.POSITIVE_INFINITY, tab, message, onAppear, goBack}: Options) {
  const id = `${prefix}-${generateCarPlayId()}`
  const turns = latestOnly()
  let shown = {rows: [] as CarRow[], page: 0, last: undefined as ListPage | undefined}
  let ask: AskForPage | null = null

  const template: ListTemplate<CarRow> = new ListTemplate<CarRow>({
    id,
    title,
    sections: [{items: []}],
    ...tab,
    ...variants(message ?? getEmptyMessage({isLoading: true})),
    leadingNavigationBarButtons: tab ? [{type: 'text', title, disabled: false}] : [],
    overrideBackButton: !tab,
    onItemSelect({index: _, ...row}) {
      if (row.id === LOAD_MORE) void turnTo(shown.page + 1)
      else if (row.id === LOAD_PREVIOUS) void turnTo(shown.page - 1)
      else if (row.id === TRY_AGAIN) void turnTo(0)
      // What stands in a row may be newer than what the head unit was given.
      else if (row.id !== RESET_FILTER) select(shown.rows.find(({id}) => id === row.id) ?? row)
    },
    onDidAppear() {
      if (screen) void appStore.dispatch(setCurrentCarPlayScreen(screen))
      onAppear?.()
    },
    onBackButtonPressed() {
      if (!goBack?.()) CarPlay.popTemplate(true)
    },
  })

  const draw = (rows: CarRow[]) => template.updateSections([{items: rows}])
  const say = (words: EmptyMessage) => CarPlay.bridge.updateListTemplateEmptyMessage(id, variants(words))
  const hasMore = () => ask !== null && (!shown.last || shown.last.nextToken !== null)
  const cut = (page = shown.page) => cutPage({held: shown.rows.length, isOpen: hasMore(), page, pageLength, room: appStore.getState().carplay.maximumListItems})

  function drawPage({isNextMissing = false} = {}) {
    const texts = appStore.getState().config.carplay
    const {start, end, hasPrevious, hasNext} = cut()
    draw([
      ...(hasPrevious ? [specialRow(LOAD_PREVIOUS, texts.loadPrevious || builtIn.loadPrevious)] : []),
      ...shown.rows.slice(start, end),
      ...(hasNext ? [specialRow(LOAD_MORE, texts.loadMore || builtIn.loadMore, isNextMissing ? NOT_AVAILABLE : '')] : []),
    ])
  }

  function drawNothingFound() {
    const texts = appStore.getState().config.carplay
    const isFiltered = shown.last?.sort !== undefined
    draw([specialRow(RESET_FILTER, texts.filter_no_episodes_found ?? '', isFiltered ? (texts.filter_no_episodes_found_details ?? '') : '')])
  }

  /** Fetches what is missing of the page. Without it the list stays where it was. */
  async function turnTo(page: number) {
    const isNewest = turns.begin()
    while (ask && hasMore() && shown.rows.length < cut(page).end) {
      draw([])
      say(getEmptyMessage({isLoading: true}))
      const next = await ask(shown.last)
      if (!isNewest()) return
      if (!next) {
        if (shown.rows.length > 0) drawPage({isNextMissing: true})
        else draw([specialRow(TRY_AGAIN, NOT_AVAILABLE, 'Try Again')])
        return
      }
      shown = {...shown, rows: [...shown.rows, ...next.items.map(toRow)], last: next}
    }
    shown = {...shown, page: cut(page).start < shown.rows.length ? page : shown.page}
    if (shown.rows.length > 0) drawPage()
    else drawNothingFound()
  }

  return {
    template,
    say,
    /** Rows that are known whole. The page stays where it was, as far as there is still one. */
    show(items: readonly CarItem[]) {
      turns.end()
      ask = null
      shown = {...shown, rows: items.map(toRow), last: undefined}
      if (cut().start >= shown.rows.length) shown.page = 0
      drawPage()
    },
    /** Rows that come page by page. */
    load(pages: AskForPage) {
      ask = pages
      shown = {rows: [], page: 0, last: undefined}
      void turnTo(0)
    },
    /** Gives the way back to what the list shows now. */
    keepPlace() {
      const kept = {shown, ask}
      return () => {
        turns.end()
        ask = kept.ask
        shown = kept.shown
        drawPage()
      }
    },
    /** The listener is further on in an episode. */
    noteProgress(episodeID: string, percentageCompleted: number) {
      const isMeant = ({id}: Pick<CarItem, 'id'>) => id === episodeID
      const advance = <Item extends CarItem>(item: Item): Item => (isMeant(item) ? {...item, ...withProgress(item, percentageCompleted)} : item)
      const rows = shown.rows.map(row => (row.items?.some(isMeant) ? {...row, items: row.items.map(advance)} : advance(row)))
      const {start, end} = cut()
      shown = {...shown, rows}
      if (rows.slice(start, end).some(isMeant)) drawPage()
    },
  }
}
