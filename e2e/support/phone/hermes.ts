import type {Loose} from './engine'

/**
 * What Node's engine has and Hermes lacks. When React Native comes with a new Hermes, compare this with the entries without "hermes" in
 * `node_modules/core-js-compat/data.json`, and `Intl` with `lib/VM/JSLib/Intl.cpp` in Hermes's repository.
 */
const MISSING: Record<string, string> = {
  globalThis: 'AsyncDisposableStack Atomics DisposableStack Float16Array SharedArrayBuffer SuppressedError Temporal WebAssembly',
  Array: 'fromAsync',
  'Array.prototype': 'toSorted',
  'Object.getPrototypeOf(Int8Array.prototype)': 'toReversed toSorted with',
  Uint8Array: 'fromBase64 fromHex',
  'Uint8Array.prototype': 'setFromBase64 setFromHex toBase64 toHex',
  'ArrayBuffer.prototype': 'maxByteLength resizable resize transfer transferToFixedLength',
  'DataView.prototype': 'getFloat16 setFloat16',
  Iterator: 'concat',
  JSON: 'isRawJSON rawJSON',
  'Map.prototype': 'getOrInsert getOrInsertComputed',
  'WeakMap.prototype': 'getOrInsert getOrInsertComputed',
  Math: 'f16round',
  RegExp: 'escape',
  'RegExp.prototype': 'compile unicodeSets',
  'String.prototype': 'anchor big blink bold fixed fontcolor fontsize italics link small strike sub sup',
  Intl: 'DisplayNames DurationFormat ListFormat Locale PluralRules RelativeTimeFormat Segmenter supportedValuesOf',
  'Intl.DateTimeFormat.prototype': 'formatRange formatRangeToParts',
  'Intl.NumberFormat.prototype': 'formatRange formatRangeToParts formatToParts', // Android has the last one
}

/** Removes from a global object what a phone's engine doesn't have, so that its first use fails a test and not a phone. */
export function limitToHermes(global: Loose): void {
  for (const [owner, names] of Object.entries(MISSING)) for (const name of names.split(' ')) delete global.eval(owner)[name]
}
