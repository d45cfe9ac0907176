import {ApolloLink} from '@apollo/client/link'
import {OperationTypeNode} from 'graphql'
import {BehaviorSubject, catchError, EMPTY, finalize, mergeMap, shareReplay, take, throwError} from 'rxjs'
import {getUserIdSilently} from '#/data/session/currentUser'

const FRESH_MS = 3000

const underWay = new Map<string, {answer: ReturnType<ApolloLink.ForwardFunction>; sendAgain(): void}>()

/**
 * On the road answers get lost. Who asks the same at the same time shares a request. Who asks again later has it sent anew,
 * unless its answer is arriving by then, and the first answer is for all.
 */
export const resendLink = new ApolloLink((operation, forward) => {
  if (operation.operationType !== OperationTypeNode.QUERY) return forward(operation)

  const question = JSON.stringify([getUserIdSilently(), operation.operationName, operation.variables])
  const asked = underWay.get(question)
  if (asked) {
    asked.sendAgain()
    return asked.answer
  }
  let awaited = 0
  let isArriving = false
  operation.setContext({
    fetchOptions: {
      onArrival: () => {
        isArriving = true
      },
    },
  })
  const attempt = () => {
    awaited++
    // A request that fails leaves it to those sent after it.
    return forward(operation).pipe(
      catchError(failure => {
        isArriving = false
        return --awaited > 0 ? EMPTY : throwError(() => failure)
      }),
    )
  }
  const sentAt = new BehaviorSubject(Date.now())
  const sendAgain = () => !isArriving && Date.now() - sentAt.value > FRESH_MS && sentAt.next(Date.now())
  const answer = sentAt.pipe(
    mergeMap(attempt),
    take(1),
    finalize(() => underWay.delete(question)),
    shareReplay({refCount: true}),
  )
  underWay.set(question, {answer, sendAgain})
  return answer
})
