import {expect, test} from 'vitest'
import type {AppModeState} from '#/data/store/slices/appMode'
import {getFilteredEpisodesByAppMode} from './appMode'

const owl = {id: 'owl', series: {id: '1', childFriendly: true, genreKeywords: 'kids'}}
const crime = {id: 'crime', series: {id: '2', genreKeywords: 'velmora,crime'}}
const news = {id: 'news', series: {id: '3'}}

const kids: AppModeState = {enabled: true, mode: 'KIDS_MODE'}
const standard: AppModeState = {enabled: true, mode: 'DEFAULT_MODE'}
const off: AppModeState = {enabled: false, mode: 'KIDS_MODE'}

test.each([
  ['kids mode only shows child-friendly shows', kids, {}, ['owl']],
  ['with app modes enabled, the genre is ignored', standard, {genre: 'velmora'}, ['owl', 'crime', 'news']],
  ['with app modes disabled, kids mode is ignored', off, {}, ['owl', 'crime', 'news']],
  ['with app modes disabled, the episodes are filtered by genre', off, {genre: 'velmora'}, ['crime']],
  ['the number of episodes is limited', off, {limit: 2}, ['owl', 'crime']],
])('%s', (_title, appMode, row, ids) => expect(getFilteredEpisodesByAppMode({...appMode, ...row, episodes: [owl, crime, news]}).map(({id}) => id)).toEqual(ids))
