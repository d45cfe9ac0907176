import {type ChildProcess, spawn} from 'node:child_process'
import {once} from 'node:events'
import {mkdtempSync, rmSync} from 'node:fs'
import {tmpdir} from 'node:os'
import {join} from 'node:path'
import type {Readable} from 'node:stream'
import {fileURLToPath} from 'node:url'
import {vi} from 'vitest'

// A program starts for each file, maybe while the whole machine is busy.
vi.setConfig({testTimeout: 60_000, hookTimeout: 60_000})

const SERVER = fileURLToPath(new URL('../src/server.ts', import.meta.url))
export const PASSWORD = 'Listen-1234'
export const FREE = '00000000-0000-4000-8000-000000000001'
export const PLUS = '00000000-0000-4000-8000-000000000002'

export type Tokens = {IdToken: string; AccessToken: string; RefreshToken: string}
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

  async guest(): Promise<string> {
    const {Credentials} = await this.pool<{Credentials: {AccessKeyId: string}}>('GetCredentialsForIdentity', {IdentityId: 'any'}, 'identitypool')
    return `AWS4-HMAC-SHA256 Credential=${Credentials.AccessKeyId}/20240105/us-west-2/appsync/aws4_request`
  }

  /** `authorization`: an ID token or a guest's signature. */
  async ask<Data = object>(query: string, variables: object, authorization: string): Promise<Answer<Data>> {
    const answer = await this.send('/graphql', {body: {query, variables}, headers: {authorization}})
    return (await answer.json()) as Answer<Data>
  }
}
