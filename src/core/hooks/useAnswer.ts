import {useCallback, useEffect, useState} from 'react'
import {whenAnswered} from '#/core/order/lateAnswers'

/**
 * What `ask` gives: undefined until it is here, null when it could not be had.
 * Another `ask` begins anew, and late answers to the former one are dropped. Without one nothing is asked.
 */
export function useAnswer<Answer>(ask: (() => Promise<Answer | null>) | null) {
  const [answer, setAnswer] = useState<Answer | null>()
  const [question, setQuestion] = useState({ask})
  if (question.ask !== ask) {
    setQuestion({ask})
    setAnswer(undefined)
  }
  useEffect(() => {
    if (question.ask) return whenAnswered(question.ask(), setAnswer)
  }, [question])
  const askAgain = useCallback(() => {
    setAnswer(undefined)
    setQuestion(({ask: same}) => ({ask: same}))
  }, [])
  return {answer, askAgain}
}
