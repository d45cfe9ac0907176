/*
 * Answers POST requests to `/graphql` and returns false for others, leaving them unhandled. A body
 * without a query string is refused with 400, but a failed operation still gets status 200, with
 * its errors in the body.
 */
import {isGuest, userOf} from '../access.ts'
import {Refusal, type Service, sendJson} from '../http.ts'
import {type Request, run} from './engine.ts'

export const graphql: Service = async call => {
  if (call.method !== 'POST' || call.url.pathname !== '/graphql') return false
  const guest = await isGuest(call)
  const caller = guest ? ({kind: 'guest'} as const) : ({kind: 'user', user: userOf(call, 'id', '')} as const)
  const request = await call.json<Request | null>()
  if (typeof request?.query !== 'string') throw new Refusal(400, {errors: [{errorType: 'MalformedHttpRequestException', message: 'The body has no query.'}]})
  sendJson(call, 200, await run(request, caller))
  return true
}
