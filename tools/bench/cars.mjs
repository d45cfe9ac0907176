// The time until a car shows its first list.
import {median, row} from './report.mjs'

const FLAGS = {flags: [{id: 'android_auto', enabled: true}]}

/** Runs in the page. Returns the milliseconds from the connection to the rows of Home. */
const connectCar = name =>
  new Promise(resolve => {
    const control = wanted => window.devices[name].controls().find(({word}) => word === wanted)
    const start = performance.now()
    const poll = () => {
      if (!control('screen')?.lines.some(({text}) => text === 'Continue Listening')) return requestAnimationFrame(poll)
      resolve(performance.now() - start)
      control('disconnect').press()
    }
    control('connect').press()
    poll()
  })

export async function measure({browser, backEnd, home, openDevice, openSignedIn}) {
  await backEnd.control('PUT', '/test/flags', FLAGS)
  const {context, page} = await openDevice(browser)
  await openSignedIn(page)
  for (const [name, os, car] of [
    ['carplay', 'ios', 'CarPlay'],
    ['auto', 'android', 'Android Auto'],
  ]) {
    const times = []
    for (let run = 0; run < 5; run++) {
      await page.goto(`${home}?devices=phone&os=${os}`)
      await page.getByTestId('miniplayer-title').locator('visible=true').waitFor()
      times.push(await page.evaluate(connectCar, name))
    }
    row(`from the connection to Home in ${car}`, 'ms', median(times), {most: 1000})
  }
  await context.close()
  await backEnd.reset()
}
