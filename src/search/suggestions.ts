import {errorText, warn} from '#/core/logger/logger'
import {decode} from '#/core/text'
import {ALGOLIA_INSTANT_SEARCH_CLIENT} from './client'

// The service would mark matches with "<em>".
const TAGS = {highlightPreTag: '<mark>', highlightPostTag: '</mark>'}

/** What other people have searched for. */
export type Suggestion = {
  query: string
  /** The same text with each match between "<mark>" and "</mark>". */
  _highlightResult?: {query?: {value?: string}}
}

/** Characters from which on a text is worth asking for. */
export const SHORTEST_QUERY = 3

type Asked = {query: string; indexName: string; hitsPerPage: number}

/** Nothing when the service fails: a listener can search without suggestions. */
export async function autocompleteSearch({query, indexName, hitsPerPage}: Asked): Promise<Suggestion[]> {
  try {
    const request = {indexName, query, hitsPerPage, page: 0, distinct: true, ...TAGS}
    const {results} = await ALGOLIA_INSTANT_SEARCH_CLIENT.search<Suggestion>({requests: [request]})
    const [answer] = results
    return answer && 'hits' in answer ? answer.hits : []
  } catch (failure) {
    warn('autocompleteSearch', {error: errorText(failure)})
    return []
  }
}

type TextRun = {text: string; isMatch: boolean}

/** The parts of a suggestion as plain text: whoever typed it may have typed anything. */
export function readHighlights({query, _highlightResult}: Suggestion): TextRun[] {
  const marked = _highlightResult?.query?.value
  if (!marked) return [{text: query, isMatch: false}]
  return marked
    .replaceAll('</mark> <mark>', ' ')
    .split(/(<mark>.*?<\/mark>)/)
    .map(part => ({text: decode(part.replace(/<\/?mark>/g, '')), isMatch: part.startsWith('<mark>')}))
    .filter(({text}) => text)
}
