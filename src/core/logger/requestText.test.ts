import {expect, test} from 'vitest'
import {stringifyGraphQLRequestForEmbrace} from './requestText'

const nested = (depth: number): object => (depth === 0 ? {end: 1} : {in: nested(depth - 1)})

test.each([
  ['the last variable comes first', 'GetEpisode', {id: 'a b', user: 'u1'}, '/operation:GetEpisode_variables:[user:u1,id:a%20b]'],
  [
    'records are written out, page marks are not',
    'EpisodesBySeries',
    {seriesID: 's1', user: 'u1', filter: {episodeType: {eq: 'full'}}, limit: 20, nextToken: null},
    '/operation:EpisodesBySeries_variables:[nextToken:trimmed,limit:20,filter:[episodeType:[eq:full]],user:u1,seriesID:s1]',
  ],
  [
    'identity tokens never leave',
    'LinkFederatedIdentity',
    {token: 'secret', federatedIdToken: 'secret', input: {token: 'secret'}},
    '/operation:LinkFederatedIdentity_variables:[input:[token:trimmed],federatedIdToken:trimmed,token:trimmed]',
  ],
  ['half an emoji does not stop the request', 'Search', {text: '\uD83C', list: ['ü']}, '/operation:Search_variables:[list:[0:%C3%BC],text:%EF%BF%BD]'],
  ['depth ends somewhere', 'Deep', {a: nested(6)}, '/operation:Deep_variables:[a:[in:[in:[in:[in:[in:[in:nested-too-deep]]]]]]]'],
])('%s', (_promise, operation, variables, text) => expect(stringifyGraphQLRequestForEmbrace(operation, variables)).toBe(text))

test('a long variable is cut', () => {
  const text = stringifyGraphQLRequestForEmbrace('Long', {long: 'x'.repeat(2000), short: 1})
  expect(text).toHaveLength(1024)
  expect(text).toMatch(/^\/operation:Long_variables:\[short:1,long:x+$/)
})
