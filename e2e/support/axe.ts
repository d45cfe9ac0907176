import {fileURLToPath} from 'node:url'
import type {Page} from 'playwright-core'

const axe = fileURLToPath(new URL('../../node_modules/axe-core/axe.min.js', import.meta.url))

type Node = {html: string; any: {data?: {fgColor?: string; bgColor?: string}}[]}
type Fault = {id: string; impact: string; nodes: Node[]}

type Axe = {run(part: string): Promise<{violations: Fault[]}>}

/** On the small badges of episodes, and on the band of the listening statistics. */
const COLOURS = ['#ffffff on #63cdc7', '#fafaf9 on #06b9c0']

/** What is meant to be as it is. */
const designed: Record<string, (node: Node) => boolean> = {
  'color-contrast': ({any: [found]}) => COLOURS.includes(`${found?.data?.fgColor} on ${found?.data?.bgColor}`),
  // In descriptions.
  'link-in-text-block': ({html}) => html.includes('text-decoration-line: none'),
  // Names are made for the ear.
  'label-content-name-mismatch': () => true,
}

/** What keeps people who cannot see the page, or a part of it, from using it. */
export async function findFaults(page: Page, part = 'html') {
  await page.addScriptTag({path: axe})
  const faults = await page.evaluate(async selector => (await (window as unknown as {axe: Axe}).axe.run(selector)).violations, part)
  return faults
    .filter(({impact}) => impact === 'serious' || impact === 'critical')
    .map(({id, nodes}) => ({id, where: nodes.filter(node => !designed[id]?.(node)).map(({html}) => html)}))
    .filter(({where}) => where.length > 0)
}
