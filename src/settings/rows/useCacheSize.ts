import {useCallback, useEffect, useState} from 'react'
import {runAfterInteractions} from '#/core/interactions'
import {errorText, trace, warn} from '#/core/logger/logger'
import {clearDynamicContentCache, getDynamicContentCacheSize} from '#/data/api/dynamicContent'
import {graphqlClient} from '#/data/graphql/client'
import {clearCacheAlert} from '#/design/alerts'
import {images} from '#/platform/images/images'
import {trackTextLink} from '../textLinks'

async function measure(): Promise<number> {
  try {
    const answers = JSON.stringify(graphqlClient.extract()).length
    trace(`Calculated cache size (bytes): ${answers}`)
    return answers + getDynamicContentCacheSize()
  } catch (failure) {
    warn('Error calculating cache size', {error: errorText(failure)})
    return 0
  }
}

async function clearCaches() {
  const clearings = [graphqlClient.resetStore(), images.clearDiskCache(), images.clearMemoryCache(), clearDynamicContentCache()]
  // Each cache whatever becomes of the others
  for (const outcome of await Promise.allSettled(clearings)) if (outcome.status === 'rejected') warn('clearCaches', {error: errorText(outcome.reason)})
}

/** What the application has kept to answer faster, measured once for each visit. */
export function useCacheSize() {
  const [cacheSizeBytes, setSize] = useState(0)
  useEffect(() => runAfterInteractions(() => void measure().then(setSize)), [])

  const clearCacheWithConfirmation = useCallback(() => {
    clearCacheAlert(() => {
      void clearCaches()
      setSize(0)
    })
    trackTextLink('Clear Cache')
  }, [])

  return {cacheSizeBytes, clearCacheWithConfirmation}
}
