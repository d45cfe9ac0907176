// The application in the browser with the local back end. Arguments after "npm start --" reach the back end.
import {setTimeout as sleep} from 'node:timers/promises'
import {bin, giveUp, install, loadSettings, portIsFree, start, step} from './steps.mjs'

const page = 'http://localhost:8081'

/** Follows what a program prints: calls back with each whole line. */
function eachLine(child, show) {
  for (const stream of [child.stdout, child.stderr]) {
    let rest = ''
    stream.on('data', text => {
      const lines = (rest + text).split('\n')
      rest = lines.pop()
      for (const line of lines) show(line)
    })
  }
}

await install()
loadSettings()
// The application has this address built in, so the back end has to be there.
const backEndPort = new URL(process.env.EXPO_PUBLIC_SERVICES_URL || 'http://localhost').port || '4000'
for (const [port, who] of [
  [backEndPort, 'the back end'],
  [8081, 'the application'],
]) {
  if (!(await portIsFree(port))) giveUp(`Port ${port}, which ${who} needs, is taken. Is Brimola running already? If not, end the program that uses it.`)
}

const backEndLines = []
let announced = null
const backEnd = start('node', ['--import', 'tsx', 'backend/src/server.ts', ...process.argv.slice(2)], {
  env: {...process.env, PORT: backEndPort},
  stdio: ['ignore', 'pipe', 'pipe', 'ipc'], // over the channel it sees when this program has ended, also when it was killed
})
eachLine(backEnd, line => (announced ? console.log(`[back end] ${line}`) : backEndLines.push(line)))
backEnd.once('exit', () => giveUp(`The back end has ended.\n${announced ? '' : backEndLines.join('\n')}`))

const bundlerLines = []
const noise = new RegExp(
  [
    /^\s*$|^env: |Starting|Waiting on|Logs for|Bundled|Web node_modules|› |Metro|Tunnel|React Native DevTools/,
    /^The following packages|^ {2}\S+@\S+ - expected|^Your project may not work/,
    // What the view library says at each start of the page.
    /Running application "|^ \{"initialProps"|^Development-level warnings|^Performance optimizations|Download the React DevTools/,
  ]
    .map(({source}) => source)
    .join('|'),
)
const bundler = start(bin('expo'), ['start', '--port', '8081'], {
  env: {...process.env, EXPO_OFFLINE: '1', EXPO_NO_TYPESCRIPT_SETUP: '1', EXPO_NO_TELEMETRY: '1', BROWSER: 'none', FORCE_COLOR: '0'},
})
eachLine(bundler, line => {
  if (noise.test(line)) return
  if (announced) console.log(line)
  else bundlerLines.push(line)
})
bundler.once('exit', () => giveUp(`The application's server has ended.\n${bundlerLines.join('\n')}`))

async function answer(address) {
  for (;;) {
    try {
      return await fetch(address)
    } catch {
      await sleep(150) // Nobody listens yet.
    }
  }
}

const built = await step('building the application', async () => {
  await answer(`http://localhost:${backEndPort}/ping`)
  const html = await (await answer(page)).text()
  const script = html.match(/<script src="([^"]+)"/)?.[1]
  const bundle = script && (await fetch(new URL(script.replaceAll('&amp;', '&'), page)))
  const text = bundle ? await bundle.text() : html
  return bundle?.ok ? {code: 0, output: ''} : {code: 1, output: text.slice(0, 3000)}
})
announced = true
console.log(`
  Brimola      ${page}/?devices=1  on a phone, with its devices beside it: network, cast receiver, car
               ${page}             for a browser that is as small as a phone
  back end     http://localhost:${backEndPort}

  Listeners    free@example.com, plus@example.com, new@example.com
  password     ${process.env.SEED_PASSWORD ?? 'Listen-1234'}

  Ctrl+C ends both.${built ? '' : '\n  The build failed: mend the file named above and reload the page.'}
`)
