import type {MeasuredText, TextToMeasure} from './contract'

const LINE_HEIGHT = 20

let line: HTMLSpanElement | undefined
function ruler(): HTMLSpanElement {
  if (line) return line
  const box = document.createElement('div')
  box.style.cssText = `position: absolute; top: 0; left: 0; visibility: hidden; pointer-events: none; line-height: ${LINE_HEIGHT}px; white-space: pre-wrap; overflow-wrap: break-word`
  box.ariaHidden = 'true'
  line = document.createElement('span')
  box.append(line)
  document.body.append(box)
  return line
}

export async function measureText({text, width, fontSize, fontFamily}: TextToMeasure): Promise<MeasuredText> {
  // Until the font has loaded, the browser would measure the fallback font. If it can't be loaded, the fallback is what the user sees.
  await document.fonts.load(`${fontSize}px "${fontFamily}"`).catch(() => undefined)
  const measured = ruler()
  const box = measured.parentElement as HTMLElement
  box.style.width = `${width}px`
  box.style.font = `${fontSize}px/${LINE_HEIGHT}px "${fontFamily}"`
  measured.textContent = text
  return {lineCount: Math.round(box.offsetHeight / LINE_HEIGHT), width: measured.getBoundingClientRect().width}
}
