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

// Filled after each sign-in, then updated by events. Never cleared: a flag that the server no longer returns keeps its last value.
const cache: Record<string, Flag> = {}
/** The flags received for the current user. Only these are stored on the device. */
const userFlags = moduleState('user', (): Record<string, Flag> => ({}))
const changes = createListeners()
let isSubscribed = false

function updateCache(flags: (Flag | null)[]) {
  const flagsById = Object.fromEntries(flags.filter(flag => flag !== null).map(flag => [flag.id, flag]))
  Object.assign(cache, flagsById)
  if (getUserIdSilently()) Object.assign(userFlags.value, flagsById)
  changes.notify()
}

/** Restores the last known flags until the server responds. Otherwise Home's layout would shift on the response, and there would be no flags offline. */
export async function recallFeatureFlags() {
  const hasSignedOut = watchSignOut()
  const stored = await getAsyncStorageItem<Flag[]>(FEATURE_FLAGS_KEY)
  if (!hasSignedOut() && Array.isArray(stored)) updateCache([...stored, ...Object.values(userFlags.value)])
}

function updateAndStore(flags: Flag[]) {
  updateCache(flags)
  if (getUserIdSilently()) void setAsyncStorageItem(FEATURE_FLAGS_KEY, Object.values(userFlags.value))
}

/** Returns `read()`, where `read` is for example `shouldUseNewHeroStructure`, and re-renders the component when the result changes. */
export const useFlags = <Value>(read: () => Value): Value => useSyncExternalStore(changes.add, read, read)

export async function fetchBrazeFeatureFlags(): Promise<Record<string, Flag>> {
  try {
    if (!isSubscribed) marketing.onFeatureFlags(updateAndStore)
    isSubscribed = true
    const hasSignedOut = watchSignOut()
    const flags = await marketing.getAllFeatureFlags()
    if (!hasSignedOut()) updateAndStore(flags)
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
