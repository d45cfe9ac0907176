import {isRecent} from '#/platform/clock/recent'
import type {Off} from '../contract'
import {createListeners} from '../listeners'
import {services} from '../services'
import {connection} from '../services/connection'
import {discard} from '../services/records'
import type {Flag, Marketing} from './contract'

type Offer = {cards: object[]; flags: Flag[]}

const cardListeners = createListeners<[cards: object[]]>()
let enabled = true
let last: {offer: Promise<Offer>; user: string | null; at: number} | undefined

async function fetchOffer(): Promise<Offer> {
  if (!enabled || !connection.address) return {cards: [], flags: []}
  await services.flush() // otherwise a card that was just dismissed comes back
  const query = new URLSearchParams({user: connection.user ?? '', device: await services.device()})
  const offer = await services.get<Offer>(`/marketing?${query}`)
  if (!offer) throw new Error('The marketing service does not answer')
  return offer
}

/** Reuses a recent response: the service returns cards and flags together. */
async function getFlags(): Promise<Flag[]> {
  const recent = enabled && last?.user === connection.user && isRecent(last.at) ? last.offer : null
  const {flags} = await (recent?.catch(fetchOffer) ?? fetchOffer())
  return flags
}

async function refreshCards() {
  const {user} = connection
  try {
    const offer = fetchOffer()
    last = {offer, user, at: Date.now()}
    const {cards} = await offer
    if (offer === last.offer && user === connection.user) cardListeners.notify(cards) // otherwise the response is stale
  } catch {
    // keeps the cards of the last response
  }
}

function record(kind: string, name: string, properties?: object) {
  if (enabled) services.record('marketing', kind, name, properties)
}

export const marketing: Marketing = {
  changeUser: services.setUser,
  enable() {
    enabled = true
  },
  disable() {
    enabled = false
    discard('marketing')
  },
  logCustomEvent: (name, properties) => record('event', name, properties),
  getAllFeatureFlags: getFlags,
  onFeatureFlags: cb => services.onChange('flags', flags => enabled && cb(flags as Flag[])),
  logFeatureFlagImpression: id => record('impression', id, {of: 'flag'}),
  requestContentCardsRefresh: () => void refreshCards(),
  onContentCards(cb): Off {
    const offRefresh = cardListeners.add(cb)
    const offChanges = services.onChange('cards', cards => enabled && cb(cards as object[]))
    return () => {
      offRefresh()
      offChanges()
    }
  },
  logContentCardImpression: id => record('impression', id, {of: 'card'}),
  logContentCardClicked: id => record('click', id),
  logContentCardDismissed: id => record('dismissal', id),
}
