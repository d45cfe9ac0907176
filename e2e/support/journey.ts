import type {BrowserContext, Page} from 'playwright-core'
import {test as base, expect} from 'vitest'
import {type BackEnd, startBackEnd} from './backEnd'
import {createWorld, type Device, openDevice, type Screen, type World} from './world'

export {home} from './world'

let started: Promise<BackEnd> | undefined
/** The back end of this worker, which all its devices talk to. */
export const workersBackEnd = () => {
  started ??= startBackEnd()
  return started
}

let world: Promise<World> | undefined

type Fixtures = {
  /** This worker's back end, back at the seed. */
  backEnd: BackEnd
  /** Another phone, at 390 × 844 unless told otherwise. */
  device: (screen?: Screen) => Promise<Device>
  /** The first phone's page, not opened yet. */
  page: Page
}

/** A road that a listener takes: the ordinary build, a real browser, the local back end. */
export const journey = base.extend<Fixtures>({
  // biome-ignore lint/correctness/noEmptyPattern: the runner reads what a fixture needs from its pattern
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
