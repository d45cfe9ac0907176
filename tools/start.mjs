// Runs the application in the browser with the local back end. Arguments after "npm start --" are passed to the back end.
import {setTimeout as sleep} from 'node:timers/promises'
import {bin, exitWithError, install, loadSettings, portIsFree, start, step} from './steps.mjs'

const page = 'http://localhost:8081'

/** Calls back with each complete line of a process's output. */
function eachLine(child, onLine) {
  for (const stream of [child.stdout, child.stderr]) {
    let rest = ''
    stream.on('data', text => {
      const lines = (rest + text).split('\n')
      rest = lines.pop()
      for (const line of lines) onLine(line)
    })
  }
}

await install()
loadSettings()
// The address of the back end is built into the application, so its port is fixed.
const backEndPort = new URL(process.env.EXPO_PUBLIC_SERVICES_URL || 'http://localhost').port || '4000'
for (const [port, owner] of [
  [backEndPort, 'the back end'],
  [8081, 'the application'],
]) {
  if (!(await portIsFree(port)))
    exitWithError(`Port ${port}, which ${owner} needs, is taken. Is Brimola running already? If not, end the program that uses it.`)
}

const backEndLines = []
let announced = null
const backEnd = start('node', ['--import', 'tsx', 'backend/src/server.ts', ...process.argv.slice(2)], {
  env: {...process.env, PORT: backEndPort},
  stdio: ['ignore', 'pipe', 'pipe', 'ipc'], // when this process ends or is killed, the IPC channel closes and the back end exits
})
eachLine(backEnd, line => (announced ? console.log(`[back end] ${line}`) : backEndLines.push(line)))
backEnd.once('exit', () => exitWithError(`The back end has ended.\n${announced ? '' : backEndLines.join('\n')}`))

const bundlerLines = []
const noise = new RegExp(
  [
    /^\s*$|^env: |Starting|Waiting on|Logs for|Bundled|Web node_modules|› |Metro|Tunnel|React Native DevTools/,
    /^The following packages|^ {2}\S+@\S+ - expected|^Your project may not work/,
    // Messages of React Native at each start of the page.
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
bundler.once('exit', () => exitWithError(`The application's server has ended.\n${bundlerLines.join('\n')}`))

async function fetchWhenReady(address) {
  for (;;) {
    try {
      return await fetch(address)
    } catch {
      await sleep(150) // the server is not ready yet
    }
  }
}

const built = await step('building the application', async () => {
  await fetchWhenReady(`http://localhost:${backEndPort}/ping`)
  const html = await (await fetchWhenReady(page)).text()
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

  accounts     free@example.com, plus@example.com, new@example.com
  password     ${process.env.SEED_PASSWORD ?? 'Listen-1234'}

  Ctrl+C ends both.${built ? '' : '\n  The build failed: fix the file named above and reload the page.'}
`)
