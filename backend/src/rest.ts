/*
 * Answers the /rest paths by matching each request against a table of routes and calling the
 * handler found. The handlers for shows and screens run prepared GraphQL documents against an
 * extended copy of the schema and reshape the results into JSON. Those for statistics, time zone
 * and authorization work on the user or the submitted form instead.
 */
import {execute, extendSchema, parse} from 'graphql'
import {issueAuthorizationCode, userOf} from './access.ts'
import {catalogue} from './catalogue.ts'
import {attach, schema} from './graphql/engine.ts'
import {type Call, type Service, sendJson} from './http.ts'
import {settings} from './settings.ts'
import {changeSetting, statisticsOf} from './users.ts'

// The REST endpoints. They read their records by GraphQL queries.

const CONTENT_LIMIT = 24
/**
 * extendSchema returns a new schema, so dynamicContent can be queried here but isn't added to the
 * schema that the GraphQL engine exports.
 */
const catalogueSchema = extendSchema(schema, parse('extend type Query {dynamicContent(id: ID!): [DiscoveryScreenRowItem!]}'))
attach(catalogueSchema, {
  Query: {
    // The position makes the ids distinct within a collection: the second item of abc becomes
    // abc-1. An unknown collection resolves to null, which the handler turns into a 404.
    dynamicContent: (_, {id}: {id: string}) => catalogue.dynamicCollections.get(id)?.map((content, index) => ({...content, id: `${id}-${index}`})),
  },
})

const FRAGMENTS = `
fragment Genres on Series {genres {items {genre {id name}}}}
fragment ShowCard on Series {id title order childFriendly genreKeywords images {url height width} videoTrailers {url contentType} ...Genres}
fragment Show on Series {
  ...ShowCard slug description descriptionPlus cinemagraphs {url contentType} explicit seasonality seasonCount episodeCount episodeCountFull
  adFreeEpisodesAvailable exclusive exclusiveSeasons exclusiveEarlyAccessEpisodes exclusiveBonusEpisodes seasons {items {id seasonNumber seriesID title}}
}
fragment ShowSeason on Season {
  id title seasonNumber seriesID description descriptionPlus images {url height width} cinemagraphs {url contentType}
  episodeCount episodeCountFull episodeCountBonus episodeCountTrailer series {...ShowCard}
}
fragment ShowEpisode on Episode {
  id title slug description descriptionPlus duration durationPlus episodeNumber episodeType explicit childFriendly historyEpisodeId mediaFeatureKeywords
  images {url height width} media {url {url contentType}} mediaPlus {url {url contentType featureName}} publishDate publishDatePlus releaseDate
  seasonID seriesID season {id seasonNumber title images {url height width}} series {...ShowCard}
}
fragment Mix on CuratedMix {
  id title description images {url height width} curatedMixEpisodes {items {id}}
  curatedMixSeries {items {curatedMixId seriesId series {images {url height width}}}}
}
fragment Content on DiscoveryScreenRowItem {series {...Show} season {...ShowSeason} episode {...ShowEpisode} curatedMix {...Mix}}`

const DYNAMIC_CONTENT = parse(`query ($id: ID!) {dynamicContent(id: $id) {...Content}} ${FRAGMENTS}`)
/**
 * Appends all fragments although it needs only some. That works because execute doesn't validate
 * the document, whereas GraphQL validation rejects unused fragments.
 */
const POPULAR = parse(`{searchSeriess(sort: {field: latestMonthlyPopularity, direction: desc}) {items {...Show}}} ${FRAGMENTS}`)
const USER_SCREEN = parse(`
query ($type: String!) {
  getUserScreen(screen: $type) {
    contentCollections {
      order active screenType contentCollectionID
      contentCollection {
        id type label
        contentCollectionItems {id order active exclusiveSeason series {...Show} season {...ShowSeason} episode {...ShowEpisode} curatedMix {...Mix}}
      }
    }
  }
}
${FRAGMENTS}`)

type Item = {series: object | null; season: object | null; episode: object | null; curatedMix: object | null}
/**
 * The order decides which object represents an item if several are set: the first one that isn't
 * null.
 */
const OBJECT_TYPES = ['series', 'season', 'episode', 'curatedMix'] as const

async function runQuery<T>(document: ReturnType<typeof parse>, variableValues: Record<string, unknown> = {}): Promise<T> {
  // The queries run without a user, so resolvers see user: null in the context even if the REST
  // call carries a token.
  const {data, errors} = await execute({schema: catalogueSchema, document, variableValues, contextValue: {user: null}})
  // GraphQL can return partial data along with errors. The first error is thrown, so a handler
  // doesn't send an incomplete answer.
  if (errors?.[0]) throw errors[0]
  return data as T
}

const refuse = (call: Call, status: number, message: string) => sendJson(call, status, {message})

async function dynamicContent(call: Call, id: string) {
  const {dynamicContent: items} = await runQuery<{dynamicContent: Item[] | null}>(DYNAMIC_CONTENT, {id})
  if (!items) return refuse(call, 404, 'There is no such collection.')
  const limit = Number(call.url.searchParams.get('limit') ?? CONTENT_LIMIT)
  // An item without any object is left out, but the others keep their original position as order.
  // If the second of three is empty, the orders are 0 and 2. The limit is applied afterwards, so
  // it counts the items that remain.
  const content = items.flatMap((item, order) => {
    const objectType = OBJECT_TYPES.find(type => item[type])
    return objectType ? [{order, objectType, [objectType]: item[objectType]}] : []
  })
  sendJson(call, 200, {content: content.slice(0, limit)})
}

async function popularSeries(call: Call) {
  const {searchSeriess} = await runQuery<{searchSeriess: {items: object[]}}>(POPULAR)
  sendJson(call, 200, {items: searchSeriess.items})
}

async function userScreen(call: Call, type: string) {
  // Checked before the query, so a wrong key gets 403 whether or not the screen exists.
  if (call.headers['x-api-key'] !== settings.build.REST_API_KEY) return refuse(call, 403, 'Forbidden')
  const {getUserScreen: screen} = await runQuery<{getUserScreen: object | null}>(USER_SCREEN, {type})
  if (!screen) return refuse(call, 404, 'There is no such screen.')
  sendJson(call, 200, screen)
}

function yearlyStatistics(call: Call) {
  const statistics = statisticsOf(userOf(call, 'access'))
  if (!statistics) return sendJson(call, 400, {name: 'BadRequest'})
  // Takes out the fields that the answer must not contain in this form. The rest is sent
  // unchanged, so a new field in the statistics would appear in the answer too.
  const {year: _, firstShowID: __, topShowIDs, ...figures} = statistics
  // One list of pictures per show, in the order of topShowIDs. A show missing from the catalogue
  // gives an empty list, so the positions still match.
  const artwork = topShowIDs.map(id => catalogue.series.get(id)?.images.map(({url, width, height}) => ({url, width, height})) ?? [])
  sendJson(call, 200, {...figures, mostListenedShowKeyartUrl: artwork})
}

async function saveTimezone(call: Call) {
  const user = userOf(call, 'access')
  const timezone = (await call.json<{timezone?: unknown} | null>())?.timezone
  // The type is checked first, because Intl.DateTimeFormat accepts an undefined time zone and uses
  // the default one instead of throwing.
  if (typeof timezone !== 'string' || !isTimezone(timezone)) return refuse(call, 400, 'Unknown time zone.')
  changeSetting(user, {timezone})
  sendJson(call, 200, {timezone})
}

function isTimezone(name: string): boolean {
  try {
    // The formatter is thrown away. Only whether its constructor throws matters.
    new Intl.DateTimeFormat('en', {timeZone: name})
    return true
  } catch {
    return false // the constructor throws for an unknown time zone
  }
}

/** OAuth clients, each with its only permitted redirect URI. */
const OAUTH_CLIENTS = new Map([['assistant-local', `${settings.publicUrl}/assistant/callback`]])

async function authorize(call: Call) {
  userOf(call, 'id')
  const form = new URLSearchParams(await call.text())
  const registered = OAUTH_CLIENTS.get(form.get('client_id') ?? '')
  // The address must equal the registered one exactly, so an added query or another path is
  // refused with the same answer as an unknown client.
  if (!registered || form.get('redirect_uri') !== registered) return refuse(call, 400, 'Unknown client or address.')
  sendJson(call, 200, {authCode: issueAuthorizationCode()})
}

/**
 * The part of the path captured by the parentheses becomes the handler's second argument. The
 * patterns are anchored at both ends, so a longer path doesn't match.
 */
const routes: [method: string, path: RegExp, handler: (call: Call, name: string) => void | Promise<void>][] = [
  ['GET', /^\/rest$/, call => sendJson(call, 200, {})],
  ['GET', /^\/rest\/dynamicContentCollection\/([^/]+)$/, dynamicContent],
  ['GET', /^\/rest\/popular\/series$/, popularSeries],
  ['GET', /^\/rest\/userScreen\/([^/]+)$/, userScreen],
  ['GET', /^\/rest\/getEOYStats$/, yearlyStatistics],
  ['POST', /^\/rest\/saveCustomerTimezone$/, saveTimezone],
  ['POST', /^\/rest\/oauth2\/auth$/, authorize],
]

export const rest: Service = async call => {
  for (const [method, path, handler] of routes) {
    // A known path with another method doesn't match either, and ends in false like an unknown
    // path.
    const match = call.method === method && path.exec(call.url.pathname)
    if (!match) continue
    await handler(call, match[1] ?? '')
    // True means that the request was answered, even if the handler refused it.
    return true
  }
  return false
}
