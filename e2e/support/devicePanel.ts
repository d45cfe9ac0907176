import type {Page} from 'playwright-core'
import {home} from './world'

/** Opens the application with simulated devices, but without their panel. */
export const withDevices = `${home}?devices=phone`

type Devices = Record<string, {controls(): {word: string; press?(): void}[]; set(change: object): void}>

/** Presses a control of the device panel. */
export const pressDevice = (page: Page, device: string, word: string) =>
  page.evaluate(
    ([name, wanted]) =>
      (window as unknown as {devices: Devices}).devices[name]
        ?.controls()
        .find(control => control.word === wanted)
        ?.press?.(),
    [device, word] as const,
  )

export const setDevice = (page: Page, device: string, change: object) =>
  page.evaluate(([name, values]) => (window as unknown as {devices: Devices}).devices[name]?.set(values), [device, change] as const)

/** Puts the application in the background for eight hours, during which `happen` runs. */
export async function leaveOvernight(page: Page, happen: () => Promise<unknown>) {
  await pressDevice(page, 'phone', 'background')
  await happen()
  await page.evaluate(() => {
    const now = Date.now
    Date.now = () => now() + 8 * 3_600_000
  })
  await pressDevice(page, 'phone', 'active')
}
