import {type DependencyList, type EffectCallback, useEffect, useRef} from 'react'

/** A `useEffect` that doesn't run on mount. */
export function useNonInitialEffect(effect: EffectCallback, dependencies?: DependencyList) {
  const isFirstRun = useRef(true)
  useEffect(() => {
    if (!isFirstRun.current) return effect()
    isFirstRun.current = false
    // biome-ignore lint/correctness/useExhaustiveDependencies: the caller passes them
  }, dependencies)
}
