import type {BrowserContext, Page} from 'playwright-core'
import {test as base, expect} from 'vitest'
import {type BackEnd, startBackEnd} from './backEnd'
import {createWorld, type Device, openDevice, type Screen, type World} from './world'

export {home} from './world'

let started: Promise<BackEnd> | undefined
/** The back end of this worker process, shared by all of its devices. */
export const workersBackEnd = () => {
  started ??= startBackEnd()
  return started
}

let world: Promise<World> | undefined

type Fixtures = {
  /** The worker's back end, reset to the seed data. */
  backEnd: BackEnd
  /** Opens another device, by default with 390 × 844. */
  device: (screen?: Screen) => Promise<Device>
  /** The page of the first device. It hasn't navigated yet. */
  page: Page
}

/** An end-to-end test with the production build, a real browser and the local back end. */
export const journey = base.extend<Fixtures>({
  // biome-ignore lint/correctness/noEmptyPattern: Vitest reads the dependencies of a fixture from this pattern
  backEnd: async ({}, use) => {
    world ??= createWorld(workersBackEnd())
    const {backEnd} = await world
    await backEnd.reset()
    await use(backEnd)
  },
  device: async ({backEnd: _reset}, use) => {
    const {browser} = await (world as Promise<World>)
    const contexts: BrowserContext[] = []
    const crashes: string[] = []
    await use(async screen => {
      const device = await openDevice(browser, screen)
      device.context.on('weberror', failure => crashes.push(String(failure.error().stack)))
      contexts.push(device.context)
      return device
    })
    await Promise.all(contexts.map(context => context.close()))
    expect(crashes, 'uncaught errors in the page').toEqual([])
  },
  page: async ({device}, use) => {
    await use((await device()).page)
  },
})
