import v8 from 'node:v8'
import vm from 'node:vm'
import {parentPort, workerData} from 'node:worker_threads'
import {Resvg} from '@resvg/resvg-js'

// Draws pictures beside the server, so that nobody waits for one. A plain module: workers start without the TypeScript loader.

// Only the garbage collector frees a drawn picture, and it does not see how large one is. So it runs after each.
v8.setFlagsFromString('--expose-gc')
const collectGarbage = vm.runInNewContext('gc')

parentPort?.on('message', ({id, svg, width}) => {
  try {
    const font = {loadSystemFonts: false, fontFiles: workerData.fontFiles}
    const png = new Resvg(svg, {fitTo: {mode: 'width', value: width}, font}).render().asPng()
    parentPort?.postMessage({id, png})
  } catch (failure) {
    parentPort?.postMessage({id, failure: String(failure)})
  }
  collectGarbage()
})
