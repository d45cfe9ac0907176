// Bundles as they ship, and the pages that only people and journeys open.
import {cpSync, mkdirSync, rmSync} from 'node:fs'
import {join} from 'node:path'
import {bin, buildFolder, folder, root, run} from './steps.mjs'

const quiet = {env: {...process.env, CI: '1', EXPO_NO_TELEMETRY: '1'}}

export function exportBundles(name, platforms) {
  const to = join(buildFolder, name)
  rmSync(to, {recursive: true, force: true})
  return run(bin('expo'), ['export', ...platforms.flatMap(platform => ['--platform', platform]), '--output-dir', to], quiet)
}

/** A page with an entry of its own, beside the application's: its script and its HTML file. */
export async function exportPage(name, entry, html) {
  const to = folder(join('web', name))
  mkdirSync(to, {recursive: true})
  const made = await run(
    bin('expo'),
    ['export:embed', '--platform', 'web', '--entry-file', entry, '--bundle-output', join(to, `${name}.js`), '--assets-dest', folder('web'), '--dev', 'false'],
    quiet,
  )
  if (made.code === 0) cpSync(join(root, html), join(to, 'index.html'))
  return made
}
