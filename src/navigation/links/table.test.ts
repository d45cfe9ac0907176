import {expect, test} from 'vitest'
import {getDeeplinkConfig, parseDeeplinkDataToShare, parseDeeplinkPath, parseNonBranchLink} from './table'

const open = (deeplinkPath: string) => parseDeeplinkPath({deeplinkPath, deeplinkConfig: getDeeplinkConfig(deeplinkPath)})
const atFirstTab = {seriesID: null, defaultTabIndex: 0}

test.each([
  ['a show by its name', '/shows/otter-and-owl/', {route: 'Show', navProps: {...atFirstTab, slug: 'otter-and-owl'}}],
  ['a show by its number', '/series/12', {route: 'Show', navProps: {seriesID: 12, defaultTabIndex: 0}}],
  ['a season with its show', '/season/1001-3', {route: 'Show', navProps: {seriesID: '1001', selectedSeason: '1001-3'}}],
  ['a show, even if the path contains an episode', '/shows/a/episodes/b', {route: 'Show', navProps: {...atFirstTab, slug: 'a'}}],
  ['a season, even if the path contains its episodes', '/season/1001-3/episodes/', {route: 'Show', navProps: {seriesID: '1001', selectedSeason: '1001-3'}}],
  ['an episode', '/episodes/e1', {route: 'Episode', navProps: {...atFirstTab, episodeID: 'e1'}}],
  ['an episode in the player', '/player/e1', {route: 'Player', navProps: {...atFirstTab, episodeID: 'e1'}}],
  ["a show's extras", '/shows/a/extras/', {route: 'Show', navProps: {seriesID: null, slug: 'a', defaultTabIndex: 2}}],
  ["a show's playlists", '/shows/a/curatedmix', {route: 'Show', navProps: {seriesID: null, slug: 'a', defaultTabIndex: 1}}],
  ['one playlist', '/shows/a/curatedmix/m7?mode=x', {route: 'Show', mode: 'x', navProps: {seriesID: null, slug: 'a', defaultTabIndex: 1, curatedMixId: 'm7'}}],
  ['a search, even if the path contains shows', '/search/shows/true%20crime', {route: 'Search', navProps: {searchparams: 'true crime', defaultTabIndex: 0}}],
  ['a search for episodes', '/search/episodes/a%2Fb', {route: 'Search', navProps: {searchparams: 'a%2Fb', defaultTabIndex: 1}}],
  ['a collection', '/collection/c1', {route: 'Collection', navProps: {collectionID: 'c1'}}],
  ['the downloads', '/my-library/downloads', {route: 'Library', navProps: {...atFirstTab, tab: '/downloads'}}],
  ['the sign-up', '/create-account', {route: 'Auth', navProps: {screen: 'SignUp', params: {screen: 'Name'}}}],
  ['the statistics rather than the library', '/my-library/stats', {route: 'ListeningStats'}],
  ['the rating', '/rate-the-app', {route: 'RateTheApp'}],
  ['the linking of a voice assistant', '/authorize?state=1', {route: 'Alexa'}],
  ['the player, from its notification', 'trackplayer://notification.click', {route: 'Player'}],
  ['a home page in a mode', '/home/kids?mode=kids', {route: 'Home', mode: 'kids', navProps: {...atFirstTab, selectedWordmarkValue: 'kids'}}],
  ['Home for an unknown path', '/about-us', {route: 'Home', navProps: {...atFirstTab, options: 'about-us'}}],
  ['a show without parameters if its name is missing', '/shows/', {route: 'Show'}],
  ['nothing for a text without a path', 'hello', null],
  ['nothing for an invalid escape sequence', '/shows/%E0%A4%A', null],
])('a link opens %s', (_what, path, expected) => expect(open(path)).toEqual(expected))

test("a link with the app's own URL scheme has its path after the scheme", () => {
  expect(parseNonBranchLink('brimola://shows/a')).toBe('/shows/a')
  expect(parseNonBranchLink('shows/a')).toBeUndefined()
})

test('a shared episode opens the player on phones, and the page of its show on computers', () => {
  const episode = {id: '7/1', title: 'Dusk', slug: 'dusk', description: '<p>Out &amp; about</p>', series: {id: '7', title: 'Small Hours', slug: 'small-hours'}}
  expect(parseDeeplinkDataToShare({episode})).toMatchObject({
    deeplinkPath: '/player/7%2F1',
    desktopUrl: expect.stringMatching(/\/shows\/small-hours\?episodeSlug=dusk$/),
    ogTitle: 'Small Hours - Dusk',
    contentDescription: 'Out & about',
  })
  expect(parseDeeplinkDataToShare({episode: {...episode, series: null}}).ogTitle).toBe('Dusk')
})
