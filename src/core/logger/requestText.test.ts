import {expect, test} from 'vitest'
import {stringifyGraphQLRequestForEmbrace} from './requestText'

const nested = (depth: number): object => (depth === 0 ? {end: 1} : {in: nested(depth - 1)})

test.each([
  ['the last variable comes first', 'GetEpisode', {id: 'a b', user: 'u1'}, '/operation:GetEpisode_variables:[user:u1,id:a%20b]'],
  [
    'objects are written out and page tokens are trimmed',
    'EpisodesBySeries',
    {seriesID: 's1', user: 'u1', filter: {episodeType: {eq: 'full'}}, limit: 20, nextToken: null},
    '/operation:EpisodesBySeries_variables:[nextToken:trimmed,limit:20,filter:[episodeType:[eq:full]],user:u1,seriesID:s1]',
  ],
  [
    'identity tokens are trimmed at every level',
    'LinkFederatedIdentity',
    {token: 'secret', federatedIdToken: 'secret', input: {token: 'secret'}},
    '/operation:LinkFederatedIdentity_variables:[input:[token:trimmed],federatedIdToken:trimmed,token:trimmed]',
  ],
  ['a lone surrogate does not throw', 'Search', {text: '\uD83C', list: ['ü']}, '/operation:Search_variables:[list:[0:%C3%BC],text:%EF%BF%BD]'],
  ['deep nesting is cut off', 'Deep', {a: nested(6)}, '/operation:Deep_variables:[a:[in:[in:[in:[in:[in:[in:nested-too-deep]]]]]]]'],
])('%s', (_title, operation, variables, text) => expect(stringifyGraphQLRequestForEmbrace(operation, variables)).toBe(text))

test('a long text is truncated', () => {
  const text = stringifyGraphQLRequestForEmbrace('Long', {long: 'x'.repeat(2000), short: 1})
  expect(text).toHaveLength(1024)
  expect(text).toMatch(/^\/operation:Long_variables:\[short:1,long:x+$/)
})
