import type {Page} from 'playwright-core'
import {expect} from 'vitest'

type Line = {text: string; detail?: string; press?(): void}
type Devices = Record<string, {controls(): {word: string; lines?: Line[]}[]}>

/** The screen of a simulated car. Rows are identified by their first line. */
export function carOf(page: Page, name: 'carplay' | 'auto') {
  const rows = () =>
    page.evaluate(device => {
      const screen = (window as unknown as {devices: Devices}).devices[device]?.controls().find(({word}) => word === 'screen')
      return (screen?.lines ?? []).map(({text}) => text)
    }, name)
  const shows = async (text: string, timeout = 5000) => expect.poll(rows, {timeout, interval: 20}).toContain(text)
  return {
    rows,
    shows,
    async press(text: string) {
      await shows(text)
      await page.evaluate(
        ([device, wanted]) => {
          const screen = (window as unknown as {devices: Devices}).devices[device]?.controls().find(({word}) => word === 'screen')
          screen?.lines?.find(line => line.text === wanted && line.press)?.press?.()
        },
        [name, text] as const,
      )
    },
  }
}
