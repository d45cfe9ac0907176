import {filterExclusiveEpisodes} from '#/data/content/media'
import type {CuratedMix, Episode} from '#/data/content/records'
import {type FetchPolicy, graphqlClient} from '#/data/graphql/client'
import {getCuratedMix, getCuratedMixTitle} from '#/data/graphql/documents/content'
import {withFallback} from './failures'

export type CuratedMixPage = {episodes: Episode[]; title: string; nextToken: string | null}

type Answer = {getCuratedMix?: CuratedMix | null}
type Options = {
  curatedMixId?: string | null
  nextTokenParam?: string | null
  fetchPolicy?: FetchPolicy
  isCarplay?: boolean
  hasBrimolaPlus?: boolean
}

export async function fetchCuratedMix(o: Options): Promise<CuratedMixPage> {
  const {curatedMixId, nextTokenParam, fetchPolicy = 'cache-first'} = o
  const emptyPage = {episodes: [], title: '', nextToken: null}
  if (!curatedMixId) return emptyPage
  return withFallback('fetchCuratedMix', emptyPage, async () => {
    const variables = {curatedMixID: curatedMixId, ...(nextTokenParam && {nextToken: nextTokenParam})}
    const {data} = await graphqlClient.query<Answer>({query: getCuratedMix, variables, fetchPolicy})
    const mix = data.getCuratedMix
    const entries = mix?.curatedMixEpisodes?.items ?? []
    const episodes = entries.flatMap(entry => entry?.episode ?? [])
    return {
      episodes: o.isCarplay && !o.hasBrimolaPlus ? filterExclusiveEpisodes(episodes) : episodes,
      title: mix?.title ?? '',
      nextToken: mix?.curatedMixEpisodes?.nextToken ?? null,
    }
  })
}

export async function fetchCuratedMixTitle({curatedMixId, fetchPolicy = 'cache-first'}: Pick<Options, 'curatedMixId' | 'fetchPolicy'>): Promise<string> {
  if (!curatedMixId) return ''
  return withFallback('fetchCuratedMix', '', async () => {
    const {data} = await graphqlClient.query<Answer>({query: getCuratedMixTitle, variables: {curatedMixID: curatedMixId}, fetchPolicy})
    return data.getCuratedMix?.title ?? ''
  })
}
