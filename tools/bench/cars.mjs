// How long a driver waits for the first list.
import {median, row} from './report.mjs'

const FLAGS = {flags: [{id: 'android_auto', enabled: true}]}

/** Milliseconds from the connection to the rows of Home. */
const drive = name =>
  new Promise(resolve => {
    const control = wanted => window.devices[name].controls().find(({word}) => word === wanted)
    const start = performance.now()
    const look = () => {
      if (!control('screen')?.lines.some(({text}) => text === 'Continue Listening')) return requestAnimationFrame(look)
      resolve(performance.now() - start)
      control('disconnect').press()
    }
    control('connect').press()
    look()
  })

export async function measure({browser, backEnd, home, openDevice, openSignedIn}) {
  await backEnd.control('PUT', '/test/flags', FLAGS)
  const {context, page} = await openDevice(browser)
  await openSignedIn(page)
  for (const [name, os, car] of [
    ['carplay', 'ios', 'CarPlay'],
    ['auto', 'android', 'Android Auto'],
  ]) {
    const waits = []
    for (let times = 0; times < 5; times++) {
      await page.goto(`${home}?devices=phone&os=${os}`)
      await page.getByTestId('miniplayer-title').locator('visible=true').waitFor()
      waits.push(await page.evaluate(drive, name))
    }
    row(`from the connection to Home in ${car}`, 'ms', median(waits), {most: 1000})
  }
  await context.close()
  await backEnd.reset()
}
