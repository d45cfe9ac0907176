/*
 * Exercises the GraphQL subscription channel over a real WebSocket, against one server process
 * that both tests share. The connect helper opens the socket with the token packed into a
 * subprotocol, queues incoming frames, and returns functions to send a frame or take the oldest
 * one. The first test walks through the protocol in order: init, a refused start, an accepted
 * start, a pushed change and a stop. The second shows how a bad token is answered.
 */
import {once} from 'node:events'
import {afterAll, beforeAll, expect, it} from 'vitest'
import {WebSocket} from 'ws'
import {Backend, FREE, PLUS} from './support.ts'

const backend = new Backend()
beforeAll(() => backend.start())
afterAll(() => backend.end())

const QUERY = 'subscription OnUpdateCustomer($user: String) {onUpdateCustomer(user: $user) {id entitlement signUpProvider}}'

/**
 * The credentials travel as a second subprotocol. They are base64url because a subprotocol name
 * may not contain "/" or "=", which plain base64 can produce.
 */
async function connect(Authorization: string) {
  const header = Buffer.from(JSON.stringify({Authorization, host: 'localhost'})).toString('base64url')
  const socket = new WebSocket(`${backend.address.replace('http', 'ws')}/graphql/realtime`, ['graphql-ws', `header-${header}`])
  const received: object[] = []
  socket.on('message', data => received.push(JSON.parse(String(data))))
  await once(socket, 'open')
  const next = async () => {
    // Frames that arrived earlier are already in the queue, so waiting first would miss them. The
    // listener above was added before this one and has filled the queue when the wait ends. Call
    // next again only after the previous call has returned.
    if (!received.length) await once(socket, 'message')
    return received.shift()
  }
  const start = (user: string) => ({
    id: user,
    type: 'start',
    payload: {data: JSON.stringify({query: QUERY, variables: {user}}), extensions: {authorization: {Authorization}}},
  })
  return {socket, next, start, send: (message: object) => socket.send(JSON.stringify(message))}
}

const open = async () => (await (await backend.send('/test/users/free@example.com')).json()).subscriptions

it('sends changes to the subscribed user only, until they unsubscribe', async () => {
  const {IdToken} = await backend.signIn('free@example.com')
  const {socket, next, start, send} = await connect(IdToken)
  expect(socket.protocol).toBe('graphql-ws')
  send({type: 'connection_init'})
  expect(await next()).toEqual({type: 'connection_ack', payload: {connectionTimeoutMs: 300_000}})
  send(start(PLUS))
  expect(await next()).toMatchObject({type: 'error', payload: {errors: [{message: expect.stringContaining('Not Authorized')}]}})
  send(start(FREE))
  expect(await next()).toEqual({id: FREE, type: 'start_ack'})
  expect(await open()).toBe(1)

  // The other user changes first. If that change were pushed to this socket, its frame would be
  // the one that next returns below, and the comparison with FREE would fail.
  await backend.send('/test/users/plus@example.com', {method: 'PATCH', body: {entitlement: 'free'}})
  await backend.send('/test/users/free@example.com', {method: 'PATCH', body: {entitlement: 'brimolaPlus'}})
  const onUpdateCustomer = {id: FREE, entitlement: 'brimolaPlus', signUpProvider: 'COGNITO'}
  expect(await next()).toEqual({id: FREE, type: 'data', payload: {data: {onUpdateCustomer}}})
  send({id: FREE, type: 'stop'})
  expect(await next()).toEqual({id: FREE, type: 'complete'})
  // The socket is still open here, so the count of 0 comes from the stop message and not from a
  // disconnect.
  expect(await open()).toBe(0)
  socket.close()
})

it('refuses a connection without a valid token', async () => {
  // The handshake itself succeeds even with this token, since connect waits for the open event.
  // The refusal arrives as the answer to connection_init.
  const {next, send} = await connect('nonsense')
  send({type: 'connection_init'})
  expect(await next()).toMatchObject({type: 'connection_error', payload: {errors: [{errorType: 'UnauthorizedException'}]}})
})
