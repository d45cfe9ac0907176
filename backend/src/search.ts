/*
 * Answers a batch of search queries in one response. Each query is normalized from its two
 * possible forms, then run against the suggestions or a search index, cut to one page and
 * optionally highlighted. The match function that comes with the results is reused for
 * highlighting, so both follow the same rule. Refusals are thrown rather than sent from here.
 */
import {picture} from '../seed/addresses.ts'
import {contentPages, hostileSuggestion, suggestions} from '../seed/suggestions.ts'
import {type Call, Refusal, type Service, sendJson} from './http.ts'
import {ownEntry} from './ownEntry.ts'
import {find, type Hit, type Match, pick, WORD, wordsOf} from './searchIndex.ts'
import {settings} from './settings.ts'

// The hosted search service. One request holds several queries, each for one index.

type Query = {
  indexName?: string
  query?: string
  hitsPerPage?: number
  page?: number
  filters?: string
  /**
   * Unknown because it can be a boolean in JSON or the text 'true' from a params string. runQuery
   * compares it as text to accept both.
   */
  clickAnalytics?: unknown
  highlightPreTag?: string
  highlightPostTag?: string
  attributesToHighlight?: unknown
  params?: string | Record<string, unknown>
}

type Suggestion = {objectID: string; query: string}

const SUGGESTIONS = 'production_contents_query_suggestions'

const WITHOUT_TIE_INS = 'NOT seriesType:"Product Tie in"'
/** In lower case, as users type it. */
const titleOf = ({title}: Hit) => String((title as {series: string}).series).toLowerCase()

function suggest(query: string): {found: Suggestion[]; match: Match} {
  // Series titles join the fixed suggestions as candidates, or none if the index isn't found.
  const titles = find('production_series_contents', '', WITHOUT_TIE_INS)?.found.map(titleOf) ?? []
  const {found, match} = pick([...suggestions, ...titles, hostileSuggestion], query, wordsOf)
  return {found: found.map(text => ({objectID: text, query: text})), match}
}

/** Highlights the matches in all strings of a hit. */
function highlight(value: unknown, mark: (word: string) => string): unknown {
  if (typeof value === 'string') return {value: value.replace(WORD, mark)}
  if (Array.isArray(value)) return value.map(item => highlight(item, mark))
  // The check of value lets null and undefined through, on which Object.entries would throw.
  return value && Object.fromEntries(Object.entries(value).map(([name, text]) => [name, highlight(text, mark)]))
}

/** Highlights only the typed letters, even if they are only the start of a word. */
function withHighlights(hit: Hit | Suggestion, query: string, match: Match, [before, after]: string[]) {
  const typed = wordsOf(query)
  const mark = (word: string) => {
    // The first typed word that matches sets how many letters are marked. With [ and ] as tags,
    // wal typed and Walking matched, the result is [Wal]king. Without a match the length is 0 and
    // the word stays as it is.
    const {length} = typed.find(letters => match(letters, wordsOf(word)[0] ?? '')) ?? ''
    return length ? `${before}${word.slice(0, length)}${after}${word.slice(length)}` : word
  }
  const {query: text, title, description, genres} = hit as Record<string, unknown>
  return {...hit, _highlightResult: highlight({query: text, title, description, genres}, mark)}
}

/**
 * Pages belong to an exact query, apart from case and outer spaces, and to certain indexes: the
 * kind series fits production_series_contents. The default picture comes before the spread, so a
 * page's own images replace it. Without pages, userData is absent from the result.
 */
function pagesFor(indexName: string, query: string) {
  const pages = (ownEntry(contentPages, query.trim().toLowerCase()) ?? [])
    .filter(({indices}) => indices.some(kind => indexName.endsWith(`_${kind}_contents`)))
    .map(({page}) => ({images: [{url: picture('card', 'take-it-with-you', 300), width: 300, height: 300}], ...page}))
  return pages.length ? {userData: [{contentPages: pages}]} : {}
}

/** Validates untrusted values: other types are treated as missing. */
const textOf = (value: unknown) => (typeof value === 'string' || typeof value === 'number' ? String(value) : undefined)
/**
 * Rounds down and rejects what isn't a count: 2.7 gives 2, while -1 and abc give undefined, so
 * that the caller's default applies.
 */
const countOf = (value: unknown) => (Number(textOf(value)) >= 0 ? Math.floor(Number(textOf(value))) : undefined)

/** Runs one query, with the defaults of the hosted service. */
function runQuery(request: Query) {
  // Older clients send everything except the index in `params`.
  const params = typeof request.params === 'string' ? Object.fromEntries(new URLSearchParams(request.params)) : request.params
  // Fields sent directly win over the same fields in params.
  const rest = {...params, ...request} as Query
  const [indexName = '', query = '', filters] = [rest.indexName, rest.query, rest.filters].map(textOf)
  const hitsPerPage = countOf(rest.hitsPerPage) ?? 20
  const page = countOf(rest.page) ?? 0
  const result = indexName === SUGGESTIONS ? suggest(query) : find(indexName, query, filters)
  if (!result) throw new Refusal(404, {message: `Index ${indexName} does not exist`, status: 404})
  const {found, match} = result
  // Pages start at 0. With 45 results and 20 per page, nbPages is 3 and page 2 holds the last 5.
  // With hitsPerPage 0 there are no hits, and nbPages is set to 0 instead of dividing by zero.
  const hits = found.slice(page * hitsPerPage, (page + 1) * hitsPerPage)
  const tags = [textOf(rest.highlightPreTag) || '<em>', textOf(rest.highlightPostTag) || '</em>']
  // Only an empty list turns highlighting off. A missing value leaves it on.
  const isHighlighted = JSON.stringify(rest.attributesToHighlight) !== '[]'
  return {
    index: indexName,
    query,
    hits: isHighlighted ? hits.map(hit => withHighlights(hit, query, match, tags)) : hits,
    nbHits: found.length,
    nbPages: hitsPerPage ? Math.ceil(found.length / hitsPerPage) : 0,
    page,
    hitsPerPage,
    exhaustiveNbHits: true,
    processingTimeMS: 1,
    params: '',
    ...(String(rest.clickAnalytics) === 'true' && {queryID: crypto.randomUUID().replaceAll('-', '')}),
    ...pagesFor(indexName, query),
  }
}

const {ALGOLIA_APPLICATION_ID, ALGOLIA_API_KEY, ALGOLIA_QUERY_SUGGESTIONS_API_KEY} = settings.build

function isAuthorized({headers, url}: Call): boolean {
  // The credentials can come as headers or as URL parameters of the same name. The header wins.
  const proof = (name: string) => headers[name] ?? url.searchParams.get(name)
  const key = proof('x-algolia-api-key')
  return (
    proof('x-algolia-application-id') === ALGOLIA_APPLICATION_ID && Boolean(key) && [ALGOLIA_API_KEY, ALGOLIA_QUERY_SUGGESTIONS_API_KEY].includes(String(key))
  )
}

export const search: Service = async call => {
  // The star in the path can arrive plain or encoded as %2A, so the raw path is tested for both.
  if (call.method !== 'POST' || !/^\/search\/1\/indexes\/(\*|%2A)\/queries$/.test(call.rawPath)) return false
  if (!isAuthorized(call)) throw new Refusal(403, {message: 'Invalid Application-ID or API key', status: 403})
  // A body of null becomes an empty object, so it ends in the 400 below instead of a TypeError.
  const {requests} = (await call.json<{requests?: Query[]} | null>()) ?? {}
  if (!Array.isArray(requests) || !requests.every(request => request && typeof request === 'object'))
    throw new Refusal(400, {message: 'requests: a list is expected', status: 400})
  // The results are in the order of the requests. An unknown index throws out of the map before
  // anything is sent, so one bad query refuses the whole batch.
  sendJson(call, 200, {results: requests.map(runQuery)})
  return true
}
