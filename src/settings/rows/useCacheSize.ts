/*
 * Measures the GraphQL and dynamic content caches for display and clears them, together with the
 * image caches, from an alert. The size lives in the state of the hook: it starts at 0, is filled
 * in once after mount and goes back to 0 on clearing.
 */
import {useCallback, useEffect, useState} from 'react'
import {runAfterInteractions} from '#/core/interactions'
import {errorText, trace, warn} from '#/core/logger/logger'
import {clearDynamicContentCache, getDynamicContentCacheSize} from '#/data/api/dynamicContent'
import {graphqlClient} from '#/data/graphql/client'
import {clearCacheAlert} from '#/design/alerts'
import {images} from '#/platform/images/images'
import {trackTextLink} from '../textLinks'

/**
 * Serializes the whole GraphQL cache to get its length: 1000 for the text and 500 for dynamic
 * content give 1500. A failure is logged and counts as 0, so the caller needs no error handling.
 */
async function measure(): Promise<number> {
  try {
    const responses = JSON.stringify(graphqlClient.extract()).length
    trace(`Calculated cache size (bytes): ${responses}`)
    return responses + getDynamicContentCacheSize()
  } catch (failure) {
    warn('Error calculating cache size', {error: errorText(failure)})
    return 0
  }
}

async function clearCaches() {
  // All four tasks start at once. In Apollo Client, resetStore also refetches the active queries.
  const tasks = [graphqlClient.resetStore(), images.clearDiskCache(), images.clearMemoryCache(), clearDynamicContentCache()]
  // One failure must not stop the others from being cleared.
  for (const outcome of await Promise.allSettled(tasks)) if (outcome.status === 'rejected') warn('clearCaches', {error: errorText(outcome.reason)})
}

/** Size of the caches, measured once on mount. */
export function useCacheSize() {
  const [cacheSizeBytes, setSize] = useState(0)
  // Serializing a large cache blocks the JavaScript thread, so the work is put off until
  // interactions are done.
  useEffect(() => runAfterInteractions(() => void measure().then(setSize)), [])

  const clearCacheWithConfirmation = useCallback(() => {
    clearCacheAlert(() => {
      void clearCaches()
      // The size drops to 0 without waiting for the tasks or measuring again.
      setSize(0)
    })
    // Runs as soon as the alert has been requested, so the press is tracked whatever the user
    // answers.
    trackTextLink('Clear Cache')
  }, [])

  return {cacheSizeBytes, clearCacheWithConfirmation}
}
