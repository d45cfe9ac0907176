// The fast checks: types, lint, import rules and unit tests. Arguments select single ones: npm run check -- types lint
import {bin, install, run, step} from './steps.mjs'

const typescript = 'node_modules/typescript-7/bin/tsc'
const sources = ['src', 'backend', 'e2e', 'gallery', 'index.ts']
const depcruise = platform =>
  run(bin('depcruise'), ['--output-type', 'err-long', '--config', '.dependency-cruiser.cjs', ...sources], {env: {...process.env, PLATFORM: platform}})

/** Finds duplicate native modules, which break the native build or its state. Fix them with `overrides` in package.json. */
async function findDuplicates() {
  const {code, output} = await run(bin('expo-modules-autolinking'), ['verify'])
  return {code: code || Number(!output.includes('Everything is fine')), output}
}

const steps = {
  native: ['one copy of each native module', findDuplicates],
  lint: ['format and lint', () => run(bin('biome'), ['check', '--error-on-warnings', '--max-diagnostics=50', '.'])],
  imports: ['import rules for phones', () => depcruise('native')],
  'imports-web': ['import rules for the browser', () => depcruise('web')],
  types: ['types for phones', () => run('node', [typescript, '-p', 'tsconfig.json'])],
  'types-web': ['types for the browser', () => run('node', [typescript, '-p', 'tsconfig.web.json'])],
}

/** Runs the checks in parallel, without the unit tests. */
export async function quickSteps(names = Object.keys(steps)) {
  const results = await Promise.all(names.map(name => step(...steps[name])))
  return results.every(Boolean)
}

if (import.meta.url === `file://${process.argv[1]}`) {
  await install()
  const named = process.argv.slice(2)
  const unknown = named.filter(name => !(name in steps) && name !== 'tests')
  if (unknown.length > 0) {
    console.error(`There is no step ${unknown.join(', ')}: choose from ${Object.keys(steps).join(', ')}, tests.`)
    process.exit(1)
  }
  const quick = await quickSteps(named.length > 0 ? named.filter(name => name !== 'tests') : undefined)
  const tests = named.length > 0 && !named.includes('tests') ? true : await step('unit tests', () => run(bin('vitest'), ['run', '--project', 'unit']))
  process.exit(quick && tests ? 0 : 1)
}
