import {renameSync, writeFileSync} from 'node:fs'
import v8 from 'node:v8'
import vm from 'node:vm'
import {Resvg} from '@resvg/resvg-js'

// Draws pictures in a process of its own: nobody waits for one, and a drawing that the library stumbles over takes nothing else down.
// A plain module, so that it starts without the TypeScript loader.

// Only the garbage collector frees a drawn picture, and it does not see how large one is. So it runs after each.
v8.setFlagsFromString('--expose-gc')
const collectGarbage = vm.runInNewContext('gc')

process.on('message', ({svg, width, file, fontFiles}) => {
  const renderer = new Resvg(svg, {fitTo: {mode: 'width', value: width}, font: {loadSystemFonts: false, fontFiles}})
  writeFileSync(`${file}.part`, renderer.render().asPng())
  renameSync(`${file}.part`, file) // whole or not at all
  process.send?.('drawn', () => collectGarbage())
})
process.on('disconnect', () => process.exit())
