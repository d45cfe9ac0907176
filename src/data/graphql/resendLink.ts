import {ApolloLink} from '@apollo/client/link'
import {OperationTypeNode} from 'graphql'
import {BehaviorSubject, catchError, EMPTY, finalize, mergeMap, shareReplay, take, throwError, timeout} from 'rxjs'
import {getUserIdSilently} from '#/data/session/currentUser'

const LOST_AFTER_MS = 20_000
const FRESH_MS = 3000

const underWay = new Map<string, {answer: ReturnType<ApolloLink.ForwardFunction>; sendAgain(): void}>()

/**
 * On the road answers get lost, and some phones would wait for one for ever: here a request ends after a while.
 * Who asks the same at the same time shares a request. Who asks again later has it sent anew, and the first answer is for all.
 */
export const resendLink = new ApolloLink((operation, forward) => {
  if (operation.operationType === OperationTypeNode.SUBSCRIPTION) return forward(operation)
  const send = () => forward(operation).pipe(timeout({first: LOST_AFTER_MS}))
  if (operation.operationType === OperationTypeNode.MUTATION) return send()

  const question = JSON.stringify([getUserIdSilently(), operation.operationName, operation.variables])
  const asked = underWay.get(question)
  if (asked) {
    asked.sendAgain()
    return asked.answer
  }
  let awaited = 0
  const attempt = () => {
    awaited++
    // A request that fails leaves it to those sent after it.
    return send().pipe(catchError(failure => (--awaited > 0 ? EMPTY : throwError(() => failure))))
  }
  const sentAt = new BehaviorSubject(Date.now())
  const sendAgain = () => Date.now() - sentAt.value > FRESH_MS && sentAt.next(Date.now())
  const answer = sentAt.pipe(
    mergeMap(attempt),
    take(1),
    finalize(() => underWay.delete(question)),
    shareReplay({refCount: true}),
  )
  underWay.set(question, {answer, sendAgain})
  return answer
})
