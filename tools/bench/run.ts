import {createWorld, home, openDevice} from '../../e2e/support/world'
import {print, timeOpenings} from './measure'

const {browser, backEnd} = await createWorld()

async function startUp() {
  const {context} = await openDevice(browser)
  const bare = await timeOpenings(context, `${home}bare/`, 'Row 1')
  const welcome = await timeOpenings(context, home, "Let's Go!")
  print('Start', [
    {what: 'first usable screen, signed out', unit: 'ms', ours: welcome.ms, bare: bare.ms, goal: 'at most 2 times'},
    {what: 'scripts sent before it', unit: 'KB', ours: welcome.scriptKb, bare: bare.scriptKb, goal: 'at most 2 times'},
    {what: 'memory after it', unit: 'MB', ours: welcome.heapMb, bare: bare.heapMb, goal: 'at most 2 times'},
  ])
}

await startUp()
await browser.close()
void backEnd
process.exit(0)
