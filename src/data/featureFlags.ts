import {useSyncExternalStore} from 'react'
import {errorText, trace, warn} from '#/core/logger/logger'
import {FEATURE_FLAGS_KEY} from '#/core/storage/keys'
import {getAsyncStorageItem, setAsyncStorageItem} from '#/core/storage/storage'
import {getUserIdSilently, watchSignOut} from '#/data/session/currentUser'
import {moduleState} from '#/data/session/signOutHooks'
import {createListeners} from '#/platform/listeners'
import type {Flag} from '#/platform/marketing/contract'
import {marketing} from '#/platform/marketing/marketing'

export const FEATURE_FLAGS = {AUTOPLAY_HERO: 'autoplay-hero', NEW_HERO_STRUCTURE: 'hero-update-v2', ANDROID_AUTO: 'android_auto'} as const

// Filled after each sign-in and kept up to date, never cleared: a flag that is no longer returned keeps its last record.
const cache: Record<string, Flag> = {}
/** Those that were told for this listener: nothing else is kept on the device under their name. */
const own = moduleState('user', (): Record<string, Flag> => ({}))
const changes = createListeners()
let isFollowed = false

function keep(flags: Flag[]) {
  const told = Object.fromEntries(flags.map(flag => [flag.id, flag]))
  Object.assign(cache, told)
  if (getUserIdSilently()) Object.assign(own.value, told)
  changes.notify()
}

/** Until the server answers what it told last still holds: a start may have no network, and Home would change its layout under the user's eyes. */
export async function recallFeatureFlags() {
  const hasLeft = watchSignOut()
  const told = await getAsyncStorageItem<Flag[]>(FEATURE_FLAGS_KEY)
  if (!hasLeft() && Array.isArray(told)) keep(told.filter(({id}) => !own.value[id]))
}

function learn(flags: Flag[]) {
  keep(flags)
  if (getUserIdSilently()) void setAsyncStorageItem(FEATURE_FLAGS_KEY, Object.values(own.value))
}

/** What a component reads of the flags, such as `shouldUseNewHeroStructure`: it is drawn anew when they arrive. */
export const useFlags = <Value>(read: () => Value): Value => useSyncExternalStore(changes.add, read, read)

export async function fetchBrazeFeatureFlags(): Promise<Record<string, Flag>> {
  try {
    if (!isFollowed) marketing.onFeatureFlags(learn)
    isFollowed = true
    const hasLeft = watchSignOut()
    const flags = await marketing.getAllFeatureFlags()
    if (!hasLeft()) learn(flags)
    trace('[Braze] Feature Flags')
    trace(JSON.stringify(cache, null, 2))
    return cache
  } catch (failure) {
    warn('fetchBrazeFeatureFlags', {error: errorText(failure)})
    return {}
  }
}

export const getBrazeFeatureFlag = (id: string): Flag | undefined => cache[id]

export const shouldUseNewHeroStructure = (): boolean | undefined => cache[FEATURE_FLAGS.NEW_HERO_STRUCTURE]?.enabled

export function logBrazeFeatureFlagImpression(id: string) {
  if (!cache[id]) return
  trace(`[Braze] Log Feature Flag Impression ${id}`)
  marketing.logFeatureFlagImpression(id)
}
