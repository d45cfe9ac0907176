import {type DependencyList, type EffectCallback, useEffect, useRef} from 'react'

/** An effect that skips the run at mount. */
export function useNonInitialEffect(effect: EffectCallback, dependencies?: DependencyList) {
  const isFirstRun = useRef(true)
  useEffect(() => {
    if (!isFirstRun.current) return effect()
    isFirstRun.current = false
    // biome-ignore lint/correctness/useExhaustiveDependencies: the caller names them
  }, dependencies)
}
