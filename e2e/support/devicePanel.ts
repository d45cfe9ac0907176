import type {Page} from 'playwright-core'
import {home} from './world'

/** The application with its simulated devices at hand, without their panel. */
export const withDevices = `${home}?devices=phone`

type Devices = Record<string, {controls(): {word: string; press?(): void}[]; set(change: object): void}>

/** Presses a control of the device panel, as the panel itself would. */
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
