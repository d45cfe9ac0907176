import {type ChildProcess, spawn} from 'node:child_process'
import {mkdtempSync, rmSync} from 'node:fs'
import {createRequire} from 'node:module'
import {tmpdir} from 'node:os'
import {join} from 'node:path'
import {afterAll, beforeAll, expect, test, vi} from 'vitest'
import {userPool} from './userPool'

// The local back end and this client were written together. Here the client talks to an independent emulator.

const program = createRequire(import.meta.url).resolve('cognito-local/lib/bin/start.js')
/** Exits with this process, even if that is killed. */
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

async function callEmulator<Answer>(operation: string, body: object): Promise<Answer> {
  const headers = {'Content-Type': 'application/x-amz-json-1.1', 'X-Amz-Target': `AWSCognitoIdentityProviderService.${operation}`}
  return (await fetch(userPoolEndpoint, {method: 'POST', headers, body: JSON.stringify(body)})).json()
}

/** The emulator only supports the older of two operations that renew tokens. */
function translateRenewals() {
  const send = fetch
  vi.stubGlobal('fetch', (url: string, options: RequestInit & {headers: Record<string, string>; body: string}) => {
    if (!options.headers['X-Amz-Target']?.endsWith('.GetTokensFromRefreshToken')) return send(url, options)
    const {ClientId, RefreshToken} = JSON.parse(options.body)
    const body = JSON.stringify({ClientId, AuthFlow: 'REFRESH_TOKEN_AUTH', AuthParameters: {REFRESH_TOKEN: RefreshToken}})
    return send(url, {...options, headers: {...options.headers, 'X-Amz-Target': 'AWSCognitoIdentityProviderService.InitiateAuth'}, body})
  })
}

test('a user signs up, signs in and renews the tokens, and no token works after the sign-out', async () => {
  translateRenewals()
  const {UserPool} = await callEmulator<{UserPool: {Id: string}}>('CreateUserPool', {PoolName: 'pool', UsernameAttributes: ['email']})
  const client = {ClientName: 'client', UserPoolId: UserPool.Id, ExplicitAuthFlows: ['ALLOW_USER_PASSWORD_AUTH']}
  const {UserPoolClient} = await callEmulator<{UserPoolClient: {ClientId: string}}>('CreateUserPoolClient', client)
  userPool.configure({userPoolId: UserPool.Id, userPoolWebClientId: UserPoolClient.ClientId, identityPoolId: '', userPoolEndpoint})

  const email = 'ann@example.com'
  const account = {username: email, password: 'Listen-1234', attributes: {name: 'Ann', email}, clientMetadata: {platform: 'ios'}}
  const {userSub} = await userPool.signUp(account)
  await expect(userPool.signUp(account)).rejects.toMatchObject({code: 'UsernameExistsException'})
  await callEmulator('AdminConfirmSignUp', {UserPoolId: UserPool.Id, Username: email})

  await userPool.signIn(email, account.password)
  expect(await userPool.currentUser({bypassCache: true})).toMatchObject({username: userSub, attributes: {name: 'Ann', email}})
  const first = await userPool.currentSession()
  const second = await userPool.currentSession({renewAnyway: true})
  expect(second.accessToken.jwtToken).not.toBe(first.accessToken.jwtToken)
  expect(await userPool.currentUser({bypassCache: true})).toMatchObject({username: userSub})

  await userPool.signOut()
  const renewal = {ClientId: UserPoolClient.ClientId, AuthFlow: 'REFRESH_TOKEN_AUTH', AuthParameters: {REFRESH_TOKEN: second.refreshToken.token}}
  await expect.poll(() => callEmulator('InitiateAuth', renewal)).toMatchObject({__type: 'NotAuthorizedException'})
})
