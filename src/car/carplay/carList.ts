import {carplay as builtIn} from '#/core/config/texts'
import {trace} from '#/core/logger/logger'
import {appStore} from '#/data/store/store'
import {setCurrentCarPlayScreen} from '#/navigation/currentScreen'
import {latestOnly} from '#/platform/async/staleResponses'
import {CarPlay, ListTemplate, rowImage} from '#/platform/carplay/carplay'
import type {Row} from '#/platform/carplay/contract'
import {type CarItem, withProgress} from '../items'
import type {ListPage} from '../listFetching'
import {type EmptyMessage, getEmptyMessage, ITEM_TYPE, LIST_IMAGE_ROW_TITLE} from '../vocabulary'
import {cutPage} from './paging'
import {generateCarPlayId} from './templates'

// A list on CarPlay, split into pages to fit the head unit's limit.

const LOAD_MORE = 'LOAD_MORE'
const LOAD_PREVIOUS = 'LOAD_PREVIOUS'
const RESET_FILTER = 'RESET_FILTER'
const TRY_AGAIN = 'TRY_AGAIN'

const NOT_AVAILABLE = getEmptyMessage({isOffline: true}).title

type CarPlayRow = Row & CarItem & {accessoryType: 0 | 1}

/** Returns the page after the given one, or null on failure. */
export type FetchPage = (before?: ListPage) => Promise<ListPage | null>

type Options = {
  prefix: string
  title: string
  /** Tracked as the current screen whenever the list appears. */
  screen?: string
  select(item: CarItem): void
  /** Maximum rows on a page, even if the head unit allows more. */
  pageLength?: number
  tab?: {label: string; tabSymbol: string}
  message?: EmptyMessage
  onAppear?(): void
  /** Goes back within the list. Returns false if the list itself should close. */
  goBack?(): boolean
}

const generateRowImage = (url?: string) => (url ? rowImage(url.startsWith('/') ? `file://${url}` : url) : undefined)

/** Each image of an image row can be selected like a row. `metadata` is merged into the row by CarPlay, so it must override the row's `items`. */
const imagesOf = (items: readonly CarItem[]) => ({
  listType: 'ListImageRowItem' as const,
  listImageRowImages: items.map(({imageUrl}) => ({image: generateRowImage(imageUrl)})),
  metadata: items.map(item => ({items: undefined, ...item})),
})

const toRow = (item: CarItem): CarPlayRow => ({
  ...item,
  image: generateRowImage(item.imageUrl),
  accessoryType: item.type === ITEM_TYPE.EPISODE ? 0 : 1,
  ...(item.items && item.text === LIST_IMAGE_ROW_TITLE && imagesOf(item.items)),
})

const specialRow = (id: string, text: string, detailText = ''): CarPlayRow => ({id, type: '', text, detailText, accessoryType: 0})

const variants = ({title, subtitle}: EmptyMessage) => ({emptyViewTitleVariants: title ? [title] : [], emptyViewSubtitleVariants: [subtitle]})

export type CarList = ReturnType<typeof createCarList>

export function createCarList({prefix, title, screen, select, pageLength = Number.POSITIVE_INFINITY, tab, message, onAppear, goBack}: Options) {
  const id = `${prefix}-${generateCarPlayId()}`
  const pageChanges = latestOnly()
  let shown = {rows: [] as CarPlayRow[], page: 0, last: undefined as ListPage | undefined}
  let fetchPage: FetchPage | null = null
  trace(`[CarPlay] - Create ${id} template`)

  const template: ListTemplate<CarPlayRow> = new ListTemplate<CarPlayRow>({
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
      // Selects the current row, which may be newer than the head unit's copy.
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

  const renderRows = (rows: CarPlayRow[]) => template.updateSections([{items: rows}])
  const showMessage = (message: EmptyMessage) => CarPlay.bridge.updateListTemplateEmptyMessage(id, variants(message))
  const hasMore = () => fetchPage !== null && (!shown.last || shown.last.nextToken !== null)
  const cut = (page = shown.page) =>
    cutPage({loaded: shown.rows.length, hasMore: hasMore(), page, pageLength, maxRows: appStore.getState().carplay.maximumListItems})

  function renderPage({isNextMissing = false} = {}) {
    const texts = appStore.getState().config.carplay
    const {start, end, hasPrevious, hasNext} = cut()
    trace(`[CarPlay] - Update Template with items ${start} - ${end}`)
    renderRows([
      ...(hasPrevious ? [specialRow(LOAD_PREVIOUS, texts.loadPrevious || builtIn.loadPrevious)] : []),
      ...shown.rows.slice(start, end),
      ...(hasNext ? [specialRow(LOAD_MORE, texts.loadMore || builtIn.loadMore, isNextMissing ? NOT_AVAILABLE : '')] : []),
    ])
  }

  function renderNothingFound() {
    const texts = appStore.getState().config.carplay
    const isFiltered = shown.last?.sort !== undefined
    renderRows([specialRow(RESET_FILTER, texts.filter_no_episodes_found ?? '', isFiltered ? (texts.filter_no_episodes_found_details ?? '') : '')])
  }

  /** Fetches the rows that the page needs, and shows it. On failure the list stays on its page. */
  async function turnTo(page: number) {
    const isNewest = pageChanges.begin()
    while (fetchPage && hasMore() && shown.rows.length < cut(page).end) {
      renderRows([])
      showMessage(getEmptyMessage({isLoading: true}))
      const next = await fetchPage(shown.last)
      if (!isNewest()) return
      if (!next) {
        if (shown.rows.length > 0) renderPage({isNextMissing: true})
        else renderRows([specialRow(TRY_AGAIN, NOT_AVAILABLE, 'Try Again')])
        return
      }
      shown = {...shown, rows: [...shown.rows, ...next.items.map(toRow)], last: next}
    }
    shown = {...shown, page: cut(page).start < shown.rows.length ? page : shown.page}
    if (shown.rows.length > 0) renderPage()
    else renderNothingFound()
  }

  return {
    template,
    showMessage,
    /** Shows a complete list, on the current page if it still exists. */
    show(items: readonly CarItem[]) {
      pageChanges.end()
      fetchPage = null
      shown = {...shown, rows: items.map(toRow), last: undefined}
      if (cut().start >= shown.rows.length) shown.page = 0
      renderPage()
    },
    /** Shows a list that is fetched page by page. */
    load(pages: FetchPage) {
      fetchPage = pages
      shown = {rows: [], page: 0, last: undefined}
      void turnTo(0)
    },
    /** Returns a function that restores the current rows and page. */
    saveState() {
      const saved = {shown, fetchPage}
      return () => {
        pageChanges.end()
        fetchPage = saved.fetchPage
        shown = saved.shown
        renderPage()
      }
    },
    /** Updates the rows of an episode with newer progress. */
    updateProgress(episodeID: string, percentageCompleted: number) {
      const isEpisode = ({id}: Pick<CarItem, 'id'>) => id === episodeID
      const withNewProgress = <Item extends CarItem>(item: Item): Item => (isEpisode(item) ? {...item, ...withProgress(item, percentageCompleted)} : item)
      const rows = shown.rows.map(row => (row.items?.some(isEpisode) ? {...row, items: row.items.map(withNewProgress)} : withNewProgress(row)))
      const {start, end} = cut()
      shown = {...shown, rows}
      if (rows.slice(start, end).some(isEpisode)) renderPage()
    },
  }
}
