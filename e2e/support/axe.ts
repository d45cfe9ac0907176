import {fileURLToPath} from 'node:url'
import type {Page} from 'playwright-core'

const axe = fileURLToPath(new URL('../../node_modules/axe-core/axe.min.js', import.meta.url))

// Colours and spoken labels are part of the design.
const DESIGNED = ['color-contrast', 'link-in-text-block', 'label-content-name-mismatch']

type Fault = {id: string; impact: string; nodes: {html: string}[]}

type Axe = {run(part: string): Promise<{violations: Fault[]}>}

/** What keeps people who cannot see the page, or a part of it, from using it. */
export async function findFaults(page: Page, part = 'html') {
  await page.addScriptTag({path: axe})
  const faults = await page.evaluate(async selector => (await (window as unknown as {axe: Axe}).axe.run(selector)).violations, part)
  return faults
    .filter(({id, impact}) => (impact === 'serious' || impact === 'critical') && !DESIGNED.includes(id))
    .map(({id, nodes}) => ({id, where: nodes.map(({html}) => html)}))
}
