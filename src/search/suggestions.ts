import {errorText, warn} from '#/core/logger/logger'
import {decode} from '#/core/text'
import {ALGOLIA_INSTANT_SEARCH_CLIENT} from './client'

// The default is "<em>".
const TAGS = {highlightPreTag: '<mark>', highlightPostTag: '</mark>'}

/** A search of other users. */
export type Suggestion = {
  query: string
  /** The same text with each match between "<mark>" and "</mark>". */
  _highlightResult?: {query?: {value?: string}}
}

/** Minimum length of a query to fetch suggestions for. */
export const SHORTEST_QUERY = 3

type AutocompleteParams = {query: string; indexName: string; hitsPerPage: number}

/** Returns an empty list if the request fails, because the user can search without suggestions. */
export async function autocompleteSearch({query, indexName, hitsPerPage}: AutocompleteParams): Promise<Suggestion[]> {
  try {
    const request = {indexName, query, hitsPerPage, page: 0, distinct: true, ...TAGS}
    const {results} = await ALGOLIA_INSTANT_SEARCH_CLIENT.search<Suggestion>({requests: [request]})
    const [result] = results
    return result && 'hits' in result ? result.hits : []
  } catch (failure) {
    warn('autocompleteSearch', {error: errorText(failure)})
    return []
  }
}

type TextPart = {text: string; isMatch: boolean}

/** Splits a suggestion into plain text parts. It must never be rendered as HTML, because any user may have typed it. */
export function readHighlights({query, _highlightResult}: Suggestion): TextPart[] {
  const marked = _highlightResult?.query?.value
  if (!marked) return [{text: query, isMatch: false}]
  return marked
    .replaceAll('</mark> <mark>', ' ')
    .split(/(<mark>.*?<\/mark>)/)
    .map(part => ({text: decode(part.replace(/<\/?mark>/g, '')), isMatch: part.startsWith('<mark>')}))
    .filter(({text}) => text)
}
