import {type ChildProcess, spawn} from 'node:child_process'
import {mkdtempSync, rmSync} from 'node:fs'
import {createRequire} from 'node:module'
import {tmpdir} from 'node:os'
import {join} from 'node:path'
import {afterAll, beforeAll, expect, test, vi} from 'vitest'
import {userPool} from './userPool'

// The local back end and this client were written together. Here the client talks to an independent emulator.

const program = createRequire(import.meta.url).resolve('cognito-local/lib/bin/start.js')
/** It ends with this process, also when that is killed. */
const script = `process.once('disconnect', () => process.exit()); require(${JSON.stringify(program)})`
const folder = mkdtempSync(join(tmpdir(), 'emulator-'))
let emulator: ChildProcess
let userPoolEndpoint = ''

beforeAll(async () => {
  emulator = spawn(process.execPath, ['-e', script], {
    cwd: folder,
    env: {...process.env, HOST: '127.0.0.1', PORT: '0'},
    stdio: ['ignore', 'pipe', 'pipe', 'ipc'],
  })
  userPoolEndpoint = await new Promise((resolve, reject) => {
    let printed = ''
    const read = (text: Buffer) => {
      printed += text
      const address = /running on (http:\S+:\d+)/.exec(printed)?.[1]
      if (address) resolve(address)
    }
    emulator.stdout?.on('data', read)
    emulator.stderr?.on('data', read)
    emulator.once('exit', () => reject(new Error(`The emulator did not start: ${printed}`)))
  })
})
afterAll(() => {
  vi.unstubAllGlobals()
  emulator.kill()
  rmSync(folder, {recursive: true, force: true})
})

async function ask<Answer>(operation: string, body: object): Promise<Answer> {
  const headers = {'Content-Type': 'application/x-amz-json-1.1', 'X-Amz-Target': `AWSCognitoIdentityProviderService.${operation}`}
  return (await fetch(userPoolEndpoint, {method: 'POST', headers, body: JSON.stringify(body)})).json()
}

/** The emulator knows only the older of two operations that renew tokens. */
function translateRenewals() {
  const send = fetch
  vi.stubGlobal('fetch', (url: string, request: RequestInit & {headers: Record<string, string>; body: string}) => {
    if (!request.headers['X-Amz-Target']?.endsWith('.GetTokensFromRefreshToken')) return send(url, request)
    const {ClientId, RefreshToken} = JSON.parse(request.body)
    const body = JSON.stringify({ClientId, AuthFlow: 'REFRESH_TOKEN_AUTH', AuthParameters: {REFRESH_TOKEN: RefreshToken}})
    return send(url, {...request, headers: {...request.headers, 'X-Amz-Target': 'AWSCognitoIdentityProviderService.InitiateAuth'}, body})
  })
}

test('a listener signs up and in, gets new tokens, and leaves none that work', async () => {
  translateRenewals()
  const {UserPool} = await ask<{UserPool: {Id: string}}>('CreateUserPool', {PoolName: 'pool', UsernameAttributes: ['email']})
  const client = {ClientName: 'client', UserPoolId: UserPool.Id, ExplicitAuthFlows: ['ALLOW_USER_PASSWORD_AUTH']}
  const {UserPoolClient} = await ask<{UserPoolClient: {ClientId: string}}>('CreateUserPoolClient', client)
  userPool.configure({userPoolId: UserPool.Id, userPoolWebClientId: UserPoolClient.ClientId, identityPoolId: '', userPoolEndpoint})

  const email = 'ann@example.com'
  const account = {username: email, password: 'Listen-1234', attributes: {name: 'Ann', email}, clientMetadata: {platform: 'ios'}}
  const {userSub} = await userPool.signUp(account)
  await expect(userPool.signUp(account)).rejects.toMatchObject({code: 'UsernameExistsException'})
  await ask('AdminConfirmSignUp', {UserPoolId: UserPool.Id, Username: email})

  await userPool.signIn(email, account.password)
  expect(await userPool.currentUser({bypassCache: true})).toMatchObject({username: userSub, attributes: {name: 'Ann', email}})
  const first = await userPool.currentSession()
  const second = await userPool.currentSession({renewAnyway: true})
  expect(second.accessToken.jwtToken).not.toBe(first.accessToken.jwtToken)
  expect(await userPool.currentUser({bypassCache: true})).toMatchObject({username: userSub})

  await userPool.signOut()
  const renewal = {ClientId: UserPoolClient.ClientId, AuthFlow: 'REFRESH_TOKEN_AUTH', AuthParameters: {REFRESH_TOKEN: second.refreshToken.token}}
  await expect.poll(() => ask('InitiateAuth', renewal)).toMatchObject({__type: 'NotAuthorizedException'})
})
