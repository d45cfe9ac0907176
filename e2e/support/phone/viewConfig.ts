import {readdirSync, readFileSync} from 'node:fs'
import {join} from 'node:path'
import {fileURLToPath} from 'node:url'
import type {Engine, Loose} from './engine'

const packages = fileURLToPath(new URL('../../../node_modules/', import.meta.url))

let sources: string[] | undefined
/** The Swift sources of the Expo packages, which declare the properties and events of their views. */
const nativeSources = () => {
  sources ??= readdirSync(packages)
    .filter(name => name.startsWith('expo-'))
    .flatMap(name => {
      try {
        const folder = join(packages, name, 'ios')
        return readdirSync(folder, {recursive: true, encoding: 'utf8'}).flatMap(file =>
          file.endsWith('Module.swift') ? readFileSync(join(folder, file), 'utf8') : [],
        )
      } catch {
        return [] // a package without native parts
      }
    })
  return sources
}

const names = (text: string, pattern: RegExp) => [...text.matchAll(pattern)].map(found => found[1] as string)

/** The properties and events of an Expo view. On a phone the native module reports them. */
export function viewConfigOf(engine: Engine, module: string, view?: string): Loose {
  const source = nativeSources().find(text => text.includes(`Name("${module}")`))
  const [, ...blocks] = source?.split(/\bView\((?=\w+\.self)/) ?? []
  const block = blocks.find(text => text.startsWith(`${view}.self`)) ?? blocks[0] // Android has other names
  if (!block) return null
  const events = names(block, /Events\(([^)]*)\)/g).flatMap(list => names(list, /"on(\w+)"/g))
  return engine.own({
    validAttributes: Object.fromEntries([...names(block, /Prop\(\s*"(\w+)"/g), ...events.map(name => `on${name}`)].map(name => [name, true])),
    directEventTypes: Object.fromEntries(events.map(name => [`top${name}`, {registrationName: `on${name}`}])),
  })
}

const NAMED = {accessible: 'BOOL', accessibilityLabel: 'NSString', accessibilityRole: 'NSString', testID: 'NSString'}

/** Views of the legacy architecture, whose configurations are requested all at once. */
export const OLDER_VIEWS = {RNGoogleCastButton: {NativeProps: {...NAMED, tintColor: 'NSString'}}}
