import {execFileSync} from 'node:child_process'
import {cpSync, existsSync, mkdtempSync, readdirSync, readFileSync, rmSync, symlinkSync} from 'node:fs'
import {tmpdir} from 'node:os'
import {join} from 'node:path'
import {fileURLToPath} from 'node:url'
import {afterAll, expect, test} from 'vitest'

const root = fileURLToPath(new URL('..', import.meta.url))
const project = mkdtempSync(join(tmpdir(), 'native-'))
afterAll(() => rmSync(project, {recursive: true, force: true}))

const read = (...path: string[]) => readFileSync(join(project, ...path), 'utf8')
const all = (text: string, pattern: RegExp) => [...text.matchAll(pattern)].map(found => found[1] as string)
const permissions = (manifest: string, pattern = /<uses-permission\b[^>]*"([\w.]+\.permission\.\w+)"/g) => all(manifest, pattern)

/** The manifests of all native libraries. The build merges their permissions into ours. */
const libraryManifests = () =>
  readdirSync(join(root, 'node_modules'), {withFileTypes: true})
    .flatMap(({name}) => (name.startsWith('@') ? readdirSync(join(root, 'node_modules', name)).map(part => join(name, part)) : name))
    .map(name => join(root, 'node_modules', name, 'android/src/main/AndroidManifest.xml'))
    .filter(file => existsSync(file))
    .map(file => readFileSync(file, 'utf8'))

test('the generated native projects request only the permissions in use, and declare their privacy-relevant APIs', {timeout: 120_000}, () => {
  for (const name of ['app.json', 'app.config.js', 'package.json', '.env', 'src/assets/images'])
    cpSync(join(root, name), join(project, name), {recursive: true})
  symlinkSync(join(root, 'node_modules'), join(project, 'node_modules'))
  execFileSync(join(root, 'node_modules/.bin/expo'), ['prebuild', '--no-install'], {cwd: project, env: {...process.env, CI: '1', EXPO_NO_TELEMETRY: '1'}})

  const manifest = read('android/app/src/main/AndroidManifest.xml')
  const removed = permissions(manifest, /<uses-permission\b[^>]*"([\w.]+\.permission\.\w+)"[^>]*tools:node="remove"/g)
  const requested = new Set([manifest, ...libraryManifests()].flatMap(text => permissions(text)).filter(name => !removed.includes(name)))
  expect([...requested].map(name => name.replace('android.permission.', '')).sort(), 'add a permission here only if the app needs it').toEqual([
    'ACCESS_NETWORK_STATE',
    'FOREGROUND_SERVICE',
    'FOREGROUND_SERVICE_MEDIA_PLAYBACK',
    'INTERNET',
    'POST_NOTIFICATIONS',
  ])

  // iOS prompts the user for each of these.
  expect(all(read('ios/Brimola/Info.plist'), /<key>(NS\w+UsageDescription)</g)).toEqual(['NSLocalNetworkUsageDescription'])
  expect(all(read('ios/Brimola/Brimola.entitlements'), /<key>([\w.-]+)</g)).toEqual(['com.apple.developer.applesignin'])
  expect(read('ios/Brimola/PrivacyInfo.xcprivacy')).toContain('NSPrivacyAccessedAPICategoryUserDefaults')
})
