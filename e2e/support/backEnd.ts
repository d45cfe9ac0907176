/*
 * Runs the server as a child process and gives a test an object to steer it by. The port is read
 * from the output of the child, and after that every method is an HTTP request to a route under
 * /test, sent through the one function "control". A refused request therefore throws in the test
 * that made it.
 */
import {spawn} from 'node:child_process'

/**
 * "match" takes an operation such as LookUpUser or a path such as /rest/popular/series. The other
 * fields belong to certain modes, for example "ms" to a delay, and "status" and "body" to a
 * status.
 */
export type Fault = {
  match: string
  mode: 'error' | 'busy' | 'status' | 'delay' | 'hang' | 'drop' | 'cut' | 'slow'
  times?: number
  skip?: number
  variables?: object
  message?: string
  status?: number
  body?: unknown
  ms?: number
  bytesPerSecond?: number
}
/**
 * "number" can be passed to requests() as "after", to list only what came later.
 */
export type ReceivedRequest = {
  number: number
  method: string
  path: string
  headers: Record<string, string>
  operation?: string
  variables?: Record<string, unknown>
  status: number
}
export type CollectedRecord = {service: string; kind: string; name: string; properties: Record<string, unknown>; user: string | null; device: string}

/** Controls the back end of a test: reads its requests, changes its data and injects faults. */
export type BackEnd = {
  port: number
  reset(): Promise<void>
  fault(fault: Fault): Promise<void>
  clearFaults(): Promise<void>
  requests(after?: number): Promise<ReceivedRequest[]>
  records(about?: {service?: string; kind?: string; name?: string; user?: string}): Promise<CollectedRecord[]>
  // biome-ignore lint/suspicious/noExplicitAny: each test reads other fields
  user(address: string): Promise<any>
  changeUser(address: string, change: object): Promise<void>
  /** Any other control route, "/test/…". */
  control(method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE', path: string, body?: unknown): Promise<unknown>
}

/** Starts a back end on a free port. When this process ends, the IPC channel closes, and the back end exits and deletes its data. */
export async function startBackEnd(): Promise<BackEnd> {
  const child = spawn('node', ['--import', 'tsx', 'backend/src/server.ts', '--test', '--for-journeys'], {
    env: {...process.env, PORT: '0', HOST: '127.0.0.1', PUBLIC_URL: 'http://localhost:4000', NODE_ENV: 'production'},
    stdio: ['ignore', 'pipe', 'pipe', 'ipc'],
  })
  const port = await new Promise<number>((resolve, reject) => {
    let output = ''
    const onOutput = (text: Buffer) => {
      // Output arrives in pieces that can end anywhere, so they are joined before the search.
      output += text
      // The whitespace after the digits is required: if a piece ends at ":401" of ":40123",
      // nothing matches until the rest has arrived.
      const port = /listens on \S+:(\d+)\s/.exec(output)?.[1]
      if (port) resolve(Number(port))
    }
    child.stdout?.on('data', onOutput)
    child.stderr?.on('data', onOutput)
    // Reports a child that ends before it listens, along with its output. Once the port is known,
    // this rejection has no effect.
    child.once('exit', () => reject(new Error(`The back end did not start:\n${output}`)))
  })

  const control: BackEnd['control'] = async (method, path, body) => {
    // Without a body the option is left out altogether, as fetch refuses a body with GET.
    const response = await fetch(`http://127.0.0.1:${port}${path}`, {method, ...(body === undefined ? {} : {body: JSON.stringify(body)})})
    const text = await response.text()
    if (!response.ok) throw new Error(`${method} ${path}: ${response.status} ${text}`)
    // An empty response gives null, since JSON.parse would throw on an empty string.
    return text ? JSON.parse(text) : null
  }
  return {
    port,
    control,
    reset: async () => void (await control('POST', '/test/reset', {})),
    fault: async fault => void (await control('POST', '/test/faults', fault)),
    clearFaults: async () => void (await control('DELETE', '/test/faults')),
    requests: async (after = 0) => (await control('GET', `/test/requests?after=${after}`)) as ReceivedRequest[],
    // The filters become the query, so {kind: 'a', name: 'b'} is sent as kind=a&name=b, and no
    // filters leave it empty.
    records: async (about = {}) => (await control('GET', `/test/records?${new URLSearchParams(about)}`)) as CollectedRecord[],
    user: address => control('GET', `/test/users/${address}`),
    changeUser: async (address, change) => void (await control('PATCH', `/test/users/${address}`, change)),
  }
}
