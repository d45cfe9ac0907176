/*
 * Starts the real server as a child process and gives the tests short ways to call it. A test file
 * creates one Backend and calls start before anything else, because the other methods build their
 * URLs from the address that start reads from the server's output. A test may stop and start it
 * again: the folder stays, but the port and the output are new. At the end, end stops the process
 * and deletes the folder.
 */
import {type ChildProcess, spawn} from 'node:child_process'
import {once} from 'node:events'
import {mkdtempSync, rmSync} from 'node:fs'
import {tmpdir} from 'node:os'
import {join} from 'node:path'
import type {Readable} from 'node:stream'
import {fileURLToPath} from 'node:url'
import {Sha256} from '@smithy/core/checksum'
import {SignatureV4} from '@smithy/signature-v4'
import {vi} from 'vitest'

// Each test file starts its own server, possibly on a busy machine.
vi.setConfig({testTimeout: 60_000, hookTimeout: 60_000})

const SERVER = fileURLToPath(new URL('../src/server.ts', import.meta.url))
/**
 * Valid for the seeded accounts unless a test starts the server with SEED_PASSWORD.
 */
export const PASSWORD = 'Listen-1234'
export const FREE = '00000000-0000-4000-8000-000000000001'
export const PLUS = '00000000-0000-4000-8000-000000000002'

export type Tokens = {IdToken: string; AccessToken: string; RefreshToken: string}
/** Returns the signed headers for a request with this body. */
export type Guest = (body: string, signingDate?: Date) => Promise<Record<string, string>>
type GraphQLResponse<Data> = {data: Data | null; errors?: {message: string}[]}

/** Runs the back end in a child process, with a data folder that survives restarts within the test file. */
export class Backend {
  /**
   * Created together with the object, so end has to run even if the server was never started.
   */
  readonly folder = mkdtempSync(join(tmpdir(), 'backend-'))
  address = ''
  /** Everything the process has printed. */
  output = ''
  private child: ChildProcess | undefined

  async start(settings: Record<string, string> = {}): Promise<this> {
    // Port 0 lets the operating system pick a free port, so test files can run side by side. The
    // settings come last and can override each of the other variables.
    const child = spawn(process.execPath, ['--import', 'tsx', SERVER, '--test'], {
      env: {...process.env, PORT: '0', DATA_DIR: this.folder, ...settings},
      stdio: ['ignore', 'pipe', 'pipe', 'ipc'], // when the tests end or are killed, the IPC channel closes and the server exits
    })
    this.child = child
    // Must be cleared on a restart. Otherwise the loop below would find the previous process's
    // line and return its old address.
    this.output = ''
    for (const stream of [child.stdout, child.stderr]) stream?.on('data', text => (this.output += text))
    while (!/listens on (\S+)/.test(this.output)) {
      if (child.exitCode !== null) throw new Error(`The back end did not start: ${this.output}`)
      // Waiting for the exit as well keeps the loop from hanging when the process ends without
      // printing anything. The next round then sees the exit code and throws with the output so
      // far.
      await Promise.race([once(child.stdout as Readable, 'data'), once(child, 'exit')])
    }
    this.address = /listens on (\S+)/.exec(this.output)?.[1] ?? ''
    return this
  }

  async stop(signal: NodeJS.Signals = 'SIGTERM'): Promise<void> {
    // After a signal, exitCode stays null and signalCode is set, so both are checked. Waiting for
    // the exit of a process that has already ended would never finish, as the event isn't
    // repeated.
    if (!this.child || this.child.exitCode !== null || this.child.signalCode) return
    this.child.kill(signal)
    await once(this.child, 'exit')
  }

  async end(): Promise<void> {
    // The process has to be gone before its folder is deleted, as it may still write there.
    await this.stop()
    rmSync(this.folder, {recursive: true, force: true})
  }

  /**
   * The method follows from the body, but one given by the caller wins: a body alone means POST,
   * and a body with method "PUT" means PUT. An error status doesn't throw, so tests can check it.
   */
  send(path: string, {body, ...init}: Omit<RequestInit, 'body'> & {body?: unknown} = {}): Promise<Response> {
    return fetch(this.address + path, {method: body === undefined ? 'GET' : 'POST', ...init, ...(body !== undefined && {body: JSON.stringify(body)})})
  }

  /**
   * Refusals are returned like results, so a caller may get an object with __type instead of the
   * fields it expects.
   */
  async pool<Result>(operation: string, body: object, service = 'userpool'): Promise<Result> {
    const target = service === 'userpool' ? 'AWSCognitoIdentityProviderService' : 'AWSCognitoIdentityService'
    const response = await this.send(`/${service}`, {body, headers: {'x-amz-target': `${target}.${operation}`}})
    return (await response.json()) as Result
  }

  /**
   * Gives undefined when the sign-in is refused, which the restart test uses to tell passwords
   * apart.
   */
  async signIn(email: string, password = PASSWORD): Promise<Tokens> {
    const ClientId = process.env.EXPO_PUBLIC_USER_POOL_CLIENT_ID
    const AuthParameters = {USERNAME: email, PASSWORD: password}
    const response = await this.pool<{AuthenticationResult: Tokens}>('InitiateAuth', {AuthFlow: 'USER_PASSWORD_AUTH', ClientId, AuthParameters})
    return response.AuthenticationResult
  }

  /** Returns a function that signs requests as a guest, with the vendor's library. */
  async guest(): Promise<Guest> {
    const {Credentials} = await this.pool<{Credentials: {AccessKeyId: string; SecretKey: string; SessionToken: string}}>(
      'GetCredentialsForIdentity',
      {IdentityId: 'any'},
      'identitypool',
    )
    const credentials = {accessKeyId: Credentials.AccessKeyId, secretAccessKey: Credentials.SecretKey, sessionToken: Credentials.SessionToken}
    const signer = new SignatureV4({credentials, region: 'us-west-2', service: 'appsync', sha256: Sha256})
    // The host is read once and becomes part of each signature. A guest created before a restart
    // therefore still signs for the old port.
    const {hostname, port, host} = new URL(this.address)
    return async (body, signingDate = new Date()) => {
      // The body is signed too, so the headers fit only a request with exactly this text.
      const request = {method: 'POST', protocol: 'http:', hostname, port: Number(port), path: '/graphql', headers: {host}, body}
      return (await signer.sign(request, {signingDate})).headers
    }
  }

  /** `caller` is an ID token or a guest. */
  async graphql<Data = object>(query: string, variables: object, caller: string | Guest): Promise<GraphQLResponse<Data>> {
    const body = JSON.stringify({query, variables})
    const headers = typeof caller === 'string' ? {authorization: caller} : await caller(body)
    // Calls fetch directly because send would serialize the string a second time, and the body
    // would no longer match the signature.
    const response = await fetch(`${this.address}/graphql`, {method: 'POST', body, headers})
    return (await response.json()) as GraphQLResponse<Data>
  }
}
