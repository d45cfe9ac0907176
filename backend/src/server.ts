/*
 * Runs the HTTP server of the back end and passes each request through a fixed chain. The outer
 * step sets common headers and turns exceptions into responses; the inner one deals with test
 * controls, preflights, logging and injected faults before it tries the handlers. The server
 * listens before its data is ready, and requests wait until the store is open and the users are
 * seeded. Run as a program, the module starts the server itself and stops it on a signal; other
 * code calls startBackend and stop.
 */
import {once} from 'node:events'
import {rmSync} from 'node:fs'
import {createServer, type IncomingMessage, type Server, type ServerResponse} from 'node:http'
import type {AddressInfo} from 'node:net'
import {fileURLToPath} from 'node:url'
import {seed} from '../seed/users.ts'
import {now} from './clock.ts'
import {claimFolder, FolderInUse} from './dataFolder.ts'
import {documents} from './documents.ts'
import {applyFault, takeFault} from './faults.ts'
import {graphql} from './graphql/endpoint.ts'
import {serveRealtime} from './graphql/realtime.ts'
import {type Call, createCall, Refusal, type Service, sendJson} from './http.ts'
import {media} from './media.ts'
import {pictures} from './pictures.ts'
import {pool} from './pool.ts'
import {logRequest, operationOf} from './requestLog.ts'
import {rest} from './rest.ts'
import {search} from './search.ts'
import {services} from './services.ts'
import {settings} from './settings.ts'
import {store} from './store.ts'
import {testControls} from './testControls.ts'
import {seedUsers} from './users.ts'

const ping: Service = call => {
  if (call.url.pathname !== '/ping') return false
  call.response.writeHead(204).end()
  return true
}

/** Tried in this order until one handles the request. */
const handlers: Service[] = [ping, graphql, pool, rest, search, media, pictures, documents, services]

/** CORS headers of all responses, since the application is served from another origin. */
const CORS_HEADERS = {'access-control-allow-origin': '*', 'access-control-expose-headers': 'content-range, accept-ranges, content-length, etag'}
/** The user pool, the identity pool and GraphQL expose other headers, like the hosted services. */
const HOSTED = /^\/(userpool|identitypool|graphql)$/
const EXPOSED_BY_HOSTED = 'x-amzn-RequestId,x-amzn-ErrorType,x-amzn-ErrorMessage,Date'

/**
 * Marks failures whose message is enough for the user. The start code below prints them without a
 * stack trace.
 */
class StartFailure extends Error {}

async function respond(call: Call): Promise<void> {
  const {request, response} = call
  // Test controls come before logging and faults, so they neither appear in the request log nor
  // use up a fault. "/test" and "/test/flags" match, "/testing" doesn't.
  if (/^\/test(\/|$)/.test(call.url.pathname)) {
    // Takes back what handle has set, so pages of other origins can't read these responses.
    for (const name of Object.keys(CORS_HEADERS)) response.removeHeader(name)
    if (!(await testControls(call))) sendJson(call, 404, {message: 'Not found'})
    return
  }
  // Preflights are answered here with whatever the browser asks for, and never reach the log, the
  // faults or the handlers.
  if (call.method === 'OPTIONS') {
    response.writeHead(204, {
      'access-control-allow-methods': request.headers['access-control-request-method'] ?? '*',
      'access-control-allow-headers': request.headers['access-control-request-headers'] ?? '*',
      'access-control-max-age': '7200',
    })
    response.end()
    return
  }
  if (HOSTED.test(call.url.pathname)) response.setHeader('access-control-expose-headers', EXPOSED_BY_HOSTED)
  const started = performance.now()
  const operation = settings.test ? await operationOf(call) : {}
  const entry = logRequest({method: call.method, path: request.url ?? '', headers: request.headers, ...operation})
  // "close" also fires when the client leaves early. The status is then null if no headers were
  // sent.
  response.on('close', () => {
    if (entry) Object.assign(entry, {status: response.headersSent ? response.statusCode : null, duration: Math.round(performance.now() - started)})
  })
  const fault = takeFault({path: call.rawPath, ...operation})
  // A fault that doesn't answer the request itself lets it go on to the handlers.
  if (fault && (await applyFault(fault, call))) return
  // One at a time, because a handler that returns true has dealt with the response and no other
  // may touch it.
  for (const handler of handlers) if (await handler(call)) return
  sendJson(call, 404, {message: 'Not found'})
}

async function handle(request: IncomingMessage, response: ServerResponse): Promise<void> {
  // Set before anything can fail, so that error responses carry them as well.
  for (const [name, value] of Object.entries(CORS_HEADERS)) response.setHeader(name, value)
  // Comes from the same clock that signatures are checked against, not from Node's own date.
  response.setHeader('date', new Date(now()).toUTCString())
  try {
    await respond(createCall(request, response, settings.publicUrl))
  } catch (failure) {
    if (response.destroyed) return // the client has disconnected
    if (!(failure instanceof Refusal)) console.error(failure)
    const {status, body} = failure instanceof Refusal ? failure : new Refusal(500, {message: 'Internal error: see the output of the back end.'})
    // The status can't change any more, so the connection is cut to let the client notice the
    // failure.
    if (response.headersSent) response.destroy()
    else response.writeHead(status, {'content-type': 'application/json'}).end(JSON.stringify(body))
  }
}

async function listen(server: Server, port: number): Promise<number> {
  try {
    server.listen(port, settings.host)
    // Rejects when the server emits "error", which is how a taken port ends up in the catch block.
    await once(server, 'listening')
  } catch (failure) {
    const {code, message} = failure as NodeJS.ErrnoException
    if (code === 'EADDRINUSE') throw new StartFailure(`Port ${port} is taken. Stop the program that uses it, or choose another port with PORT.`)
    throw new StartFailure(`The back end can’t listen on ${settings.host}, port ${port}: ${message}`)
  }
  return (server.address() as AddressInfo).port
}

/** Resolves when the server is ready. Port 0 selects a free port. */
export async function startBackend({port = settings.port} = {}): Promise<{port: number; stop(): void}> {
  if (!settings.seedPassword) throw new StartFailure('With HOST the back end is open to the network. Set SEED_PASSWORD, the password of all seed users.')
  let setReady = () => {}
  const ready = new Promise<void>(resolve => {
    setReady = resolve
  })
  // Requests that arrive during the start wait here until setReady is called.
  const server = createServer((request, response) => void ready.then(() => handle(request, response)))
  server.keepAliveTimeout = 65_000 // longer than clients keep idle connections, otherwise they reuse one that has just been closed
  // Listening comes first because the claim on the folder needs the actual port, which is unknown
  // until then if the port is 0.
  const actualPort = await listen(server, port)
  await claimFolder(settings.dataDir, actualPort)
  store.open(settings.dataDir)
  await seedUsers(seed)
  serveRealtime(server)
  setReady()
  return {
    port: actualPort,
    stop() {
      // close only refuses new connections. Open ones, such as event streams, have to be ended
      // separately, and the store closes before its folder is deleted.
      server.close()
      server.closeAllConnections()
      store.close()
      if (settings.forJourneys) rmSync(settings.dataDir, {recursive: true, force: true})
    },
  }
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  try {
    const {port, stop} = await startBackend()
    console.log(`The back end listens on http://${settings.host}:${port}`)
    const end = () => {
      stop()
      process.exit()
    }
    for (const signal of ['SIGINT', 'SIGTERM']) process.once(signal, end)
    // Only fires if the parent started this process with an IPC channel.
    process.once('disconnect', end) // the parent process has ended, even if it was killed
  } catch (failure) {
    console.error(failure instanceof StartFailure || failure instanceof FolderInUse ? failure.message : failure)
    process.exitCode = 1
    // Needed because the server may already be listening when a later step fails, and would keep
    // the process alive.
    process.exit()
  }
}
