import {fileURLToPath} from 'node:url'
import type {Page} from 'playwright-core'

const axe = fileURLToPath(new URL('../../node_modules/axe-core/axe.min.js', import.meta.url))

type Node = {html: string; any: {data?: {fgColor?: string; bgColor?: string}}[]}
type Fault = {id: string; impact: string; nodes: Node[]}

type Axe = {run(part: string): Promise<{violations: Fault[]}>}

/** The badges of episodes, and the banner of the listening statistics. */
const COLOURS = ['#ffffff on #63cdc7', '#fafaf9 on #06b9c0']

/** Violations that the design accepts. */
const accepted: Record<string, (node: Node) => boolean> = {
  'color-contrast': ({any: [found]}) => COLOURS.includes(`${found?.data?.fgColor} on ${found?.data?.bgColor}`),
  // Links in descriptions have no underline.
  'link-in-text-block': ({html}) => html.includes('text-decoration-line: none'),
  // Accessible names are written to be read aloud, so they may differ from the visible text.
  'label-content-name-mismatch': () => true,
}

/** Returns the serious accessibility violations of the page, or of one element. */
export async function findFaults(page: Page, part = 'html') {
  await page.addScriptTag({path: axe})
  const faults = await page.evaluate(async selector => (await (window as unknown as {axe: Axe}).axe.run(selector)).violations, part)
  return faults
    .filter(({impact}) => impact === 'serious' || impact === 'critical')
    .map(({id, nodes}) => ({id, where: nodes.filter(node => !accepted[id]?.(node)).map(({html}) => html)}))
    .filter(({where}) => where.length > 0)
}
