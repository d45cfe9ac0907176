import {readdirSync} from 'node:fs'
import {fileURLToPath} from 'node:url'
import {expect, test} from 'vitest'
import {phone} from '../phone/phone'
import {devices} from './devices'

const platform = fileURLToPath(new URL('..', import.meta.url))
const browserModules = readdirSync(platform, {recursive: true, encoding: 'utf8'}).filter(name => name.endsWith('.web.ts'))

test('the browser modules load without a DOM', async () => {
  await Promise.all(browserModules.map(name => import(/* @vite-ignore */ platform + name)))
  expect(devices).not.toBeNull()
})

test('a test can switch to iOS', () => {
  devices?.phone.set({os: 'ios'})
  expect(phone).toMatchObject({os: 'ios', osVersion: '18.0', apiLevel: 0})
})
