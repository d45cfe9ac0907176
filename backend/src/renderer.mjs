import {renameSync, writeFileSync} from 'node:fs'
import v8 from 'node:v8'
import vm from 'node:vm'
import {Resvg} from '@resvg/resvg-js'

// Renders SVG in a child process, so that it doesn't block the server and a crash of the library doesn't end it.
// Plain JavaScript, so that it starts without the TypeScript loader.

// The library's memory is freed only by the garbage collector, which doesn't know how large a picture is. So it runs after each one.
v8.setFlagsFromString('--expose-gc')
const collectGarbage = vm.runInNewContext('gc')

process.on('message', ({svg, width, file, fontFiles}) => {
  const renderer = new Resvg(svg, {fitTo: {mode: 'width', value: width}, font: {loadSystemFonts: false, fontFiles}})
  writeFileSync(`${file}.part`, renderer.render().asPng())
  renameSync(`${file}.part`, file) // atomic: no one reads a partial file
  process.send?.('drawn', () => collectGarbage())
})
process.on('disconnect', () => process.exit())
