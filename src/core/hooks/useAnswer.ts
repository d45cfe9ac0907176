import {useCallback, useEffect, useRef, useState} from 'react'
import {errorText, warn} from '#/core/logger/logger'
import {newestOnly} from '#/core/order/lateAnswers'
import {useRepetition} from './useRepetition'

/**
 * What `ask` gives: undefined until it is here, null when it could not be had. It is then asked for again by itself, and by `askAgain`,
 * which completes when that attempt has ended. Another `ask` begins anew, and late answers to the former one are dropped. Without one
 * nothing is asked.
 */
export function useAnswer<Answer>(ask: (() => Promise<Answer | null>) | null) {
  const [{asked, answer}, setState] = useState<{asked: typeof ask; answer?: Answer | null}>({asked: ask})
  if (asked !== ask) setState({asked: ask})
  const [attempts] = useState(newestOnly)
  /** Whoever waited for something else before asking again may come back to a screen that has gone, and its listener with it. */
  const isHere = useRef(false)

  const askAgain = useCallback(async () => {
    if (!ask || !isHere.current) return
    const counts = attempts.begin()
    const found = await ask().catch((failure: unknown) => {
      if (counts()) warn('useAnswer', {error: errorText(failure)})
      return null
    })
    if (counts()) setState({asked: ask, answer: found})
  }, [ask, attempts])
  useEffect(() => {
    isHere.current = true
    void askAgain()
    return () => {
      isHere.current = false
      attempts.end()
    }
  }, [askAgain, attempts])
  useRepetition(answer === null, askAgain)

  return {answer, askAgain}
}
