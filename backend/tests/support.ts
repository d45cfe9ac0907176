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

// A program starts for each file, maybe while the whole machine is busy.
vi.setConfig({testTimeout: 60_000, hookTimeout: 60_000})

const SERVER = fileURLToPath(new URL('../src/server.ts', import.meta.url))
export const PASSWORD = 'Listen-1234'
export const FREE = '00000000-0000-4000-8000-000000000001'
export const PLUS = '00000000-0000-4000-8000-000000000002'

export type Tokens = {IdToken: string; AccessToken: string; RefreshToken: string}
/** Gives the headers of a request with this body. */
export type Guest = (body: string, signingDate?: Date) => Promise<Record<string, string>>
type Answer<Data> = {data: Data | null; errors?: {message: string}[]}

/** The back end as a program of its own, with a folder that lasts as long as the test file. */
export class Backend {
  readonly folder = mkdtempSync(join(tmpdir(), 'backend-'))
  address = ''
  /** All that the program has printed. */
  output = ''
  private program: ChildProcess | undefined

  async start(settings: Record<string, string> = {}): Promise<this> {
    const program = spawn(process.execPath, ['--import', 'tsx', SERVER, '--test'], {
      env: {...process.env, PORT: '0', DATA_DIR: this.folder, ...settings},
      stdio: ['ignore', 'pipe', 'pipe', 'ipc'], // over the channel it sees when the tests have ended, also when they were killed
    })
    this.program = program
    this.output = ''
    for (const stream of [program.stdout, program.stderr]) stream?.on('data', text => (this.output += text))
    while (!/listens on (\S+)/.test(this.output)) {
      if (program.exitCode !== null) throw new Error(`The back end did not start: ${this.output}`)
      await Promise.race([once(program.stdout as Readable, 'data'), once(program, 'exit')])
    }
    this.address = /listens on (\S+)/.exec(this.output)?.[1] ?? ''
    return this
  }

  async stop(signal: NodeJS.Signals = 'SIGTERM'): Promise<void> {
    if (!this.program || this.program.exitCode !== null || this.program.signalCode) return
    this.program.kill(signal)
    await once(this.program, 'exit')
  }

  async end(): Promise<void> {
    await this.stop()
    rmSync(this.folder, {recursive: true, force: true})
  }

  send(path: string, {body, ...init}: Omit<RequestInit, 'body'> & {body?: unknown} = {}): Promise<Response> {
    return fetch(this.address + path, {method: body === undefined ? 'GET' : 'POST', ...init, ...(body !== undefined && {body: JSON.stringify(body)})})
  }

  async pool<Result>(operation: string, body: object, service = 'userpool'): Promise<Result> {
    const target = service === 'userpool' ? 'AWSCognitoIdentityProviderService' : 'AWSCognitoIdentityService'
    const answer = await this.send(`/${service}`, {body, headers: {'x-amz-target': `${target}.${operation}`}})
    return (await answer.json()) as Result
  }

  async signIn(email: string, password = PASSWORD): Promise<Tokens> {
    const ClientId = process.env.EXPO_PUBLIC_USER_POOL_CLIENT_ID
    const AuthParameters = {USERNAME: email, PASSWORD: password}
    const answer = await this.pool<{AuthenticationResult: Tokens}>('InitiateAuth', {AuthFlow: 'USER_PASSWORD_AUTH', ClientId, AuthParameters})
    return answer.AuthenticationResult
  }

  /** A caller without an account, whose requests the vendor's own library signs. */
  async guest(): Promise<Guest> {
    const {Credentials} = await this.pool<{Credentials: {AccessKeyId: string; SecretKey: string; SessionToken: string}}>(
      'GetCredentialsForIdentity',
      {IdentityId: 'any'},
      'identitypool',
    )
    const credentials = {accessKeyId: Credentials.AccessKeyId, secretAccessKey: Credentials.SecretKey, sessionToken: Credentials.SessionToken}
    const signer = new SignatureV4({credentials, region: 'us-west-2', service: 'appsync', sha256: Sha256})
    const {hostname, port, host} = new URL(this.address)
    return async (body, signingDate = new Date()) => {
      const request = {method: 'POST', protocol: 'http:', hostname, port: Number(port), path: '/graphql', headers: {host}, body}
      return (await signer.sign(request, {signingDate})).headers
    }
  }

  /** `caller`: an ID token or a guest. */
  async ask<Data = object>(query: string, variables: object, caller: string | Guest): Promise<Answer<Data>> {
    const body = JSON.stringify({query, variables})
    const headers = typeof caller === 'string' ? {authorization: caller} : await caller(body)
    const answer = await fetch(`${this.address}/graphql`, {method: 'POST', body, headers})
    return (await answer.json()) as Answer<Data>
  }
}
