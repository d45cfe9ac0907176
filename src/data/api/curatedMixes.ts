import {filterExclusiveEpisodes} from '#/data/content/media'
import type {CuratedMix, Episode} from '#/data/content/records'
import {type FetchPolicy, graphqlClient} from '#/data/graphql/client'
import {getCuratedMix, getCuratedMixTitle} from '#/data/graphql/documents/content'
import {getUserId} from '#/data/session/currentUser'
import {withFallback} from './failures'

type CuratedMixPage = {episodes: Episode[]; title: string; nextToken: string | null}

type CuratedMixData = {getCuratedMix?: CuratedMix | null}
type Options = {
  curatedMixId?: string | null
  nextTokenParam?: string | null
  fetchPolicy?: FetchPolicy
  isCarplay?: boolean
  hasBrimolaPlus?: boolean
}

const emptyPage: CuratedMixPage = {episodes: [], title: '', nextToken: null}

export async function queryCuratedMix(o: Options): Promise<CuratedMixPage> {
  const {curatedMixId, nextTokenParam, fetchPolicy = 'cache-first'} = o
  if (!curatedMixId) return emptyPage
  const variables = {curatedMixID: curatedMixId, user: getUserId(), ...(nextTokenParam && {nextToken: nextTokenParam})}
  const {data} = await graphqlClient.query<CuratedMixData>({query: getCuratedMix, variables, fetchPolicy})
  const mix = data.getCuratedMix
  const entries = mix?.curatedMixEpisodes?.items ?? []
  const episodes = entries.flatMap(entry => entry.episode ?? [])
  return {
    episodes: o.isCarplay && !o.hasBrimolaPlus ? filterExclusiveEpisodes(episodes) : episodes,
    title: mix?.title ?? '',
    nextToken: mix?.curatedMixEpisodes?.nextToken ?? null,
  }
}

export const fetchCuratedMix = (o: Options): Promise<CuratedMixPage> => withFallback('fetchCuratedMix', emptyPage, () => queryCuratedMix(o))

export async function fetchCuratedMixTitle({curatedMixId, fetchPolicy = 'cache-first'}: Pick<Options, 'curatedMixId' | 'fetchPolicy'>): Promise<string> {
  if (!curatedMixId) return ''
  return withFallback('fetchCuratedMix', '', async () => {
    const {data} = await graphqlClient.query<CuratedMixData>({query: getCuratedMixTitle, variables: {curatedMixID: curatedMixId}, fetchPolicy})
    return data.getCuratedMix?.title ?? ''
  })
}
