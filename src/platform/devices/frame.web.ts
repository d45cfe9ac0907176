import type {Control, Device, Devices, Line} from './contract'
import {devices} from './devices'

type AnyDevice = Device<Record<string, unknown>>

const STYLE = `
  html, body, #root { height: 100%; margin: 0; overflow: hidden; background: #1c1c1e; }
  .desk { position: fixed; inset: 0; display: flex; gap: 16px; padding: 8px; box-sizing: border-box; color: #eee; font: 13px/1.4 system-ui; }
  .phone { flex: none; width: 390px; height: 844px; border: 0; background: #000; }
  .phone.landscape { width: 844px; height: 390px; }
  .panel { flex: 1; overflow: auto; }
  .panel section { margin-bottom: 12px; }
  .panel h2 { margin: 0; font-size: 14px; }
  .panel output { display: block; color: #aaa; overflow-wrap: anywhere; }
  .panel button { margin: 2px 4px 2px 0; padding: 4px 8px; text-align: left; }
  .panel .lines { white-space: pre-line; }
  .panel .lines button { display: block; }
  .panel img { height: 32px; vertical-align: middle; }`

function element<Tag extends keyof HTMLElementTagNameMap>(tag: Tag, testId?: string, text = ''): HTMLElementTagNameMap[Tag] {
  const made = document.createElement(tag)
  if (testId) made.dataset.testid = testId
  made.textContent = text
  return made
}

function drawLine({text, detail, picture, press}: Line, onPress: () => void): HTMLElement {
  const line = element(press ? 'button' : 'div', undefined, text)
  line.onclick = onPress
  if (detail) line.append('\n', detail)
  if (picture) line.prepend(Object.assign(element('img'), {src: picture, alt: ''}))
  return line
}

/** Keeps an element for as long as its control exists: a field would lose its cursor, a journey its button. */
function drawControl(word: string, testId: string, control: () => Control | undefined): {box: HTMLElement; update(now: Control): void} {
  const first = control()
  if (first && 'lines' in first) {
    const box = element('div', testId)
    box.className = 'lines'
    let drawn = ''
    const pressLine = (index: number) => {
      const now = control()
      if (now && 'lines' in now) now.lines[index]?.press?.()
    }
    const update = (now: Control) => {
      if (!('lines' in now) || JSON.stringify(now.lines) === drawn) return
      drawn = JSON.stringify(now.lines)
      box.replaceChildren(...now.lines.map((line, index) => drawLine(line, () => pressLine(index))))
    }
    return {box, update}
  }
  if (first && 'type' in first) {
    const box = Object.assign(element('input', testId), {placeholder: word, ariaLabel: word})
    box.oninput = () => {
      const now = control()
      if (now && 'type' in now) now.type(box.value)
    }
    return {box, update: now => 'type' in now && box.value !== now.value && Object.assign(box, {value: now.value})}
  }
  const box = element('button', testId)
  box.onclick = () => {
    const now = control()
    if (now && 'press' in now) now.press()
  }
  const update = (now: Control) => {
    box.textContent = 'press' in now ? (now.text ?? now.word) : word
  }
  return {box, update}
}

function drawDevice(name: string, device: AnyDevice): HTMLElement {
  const section = element('section')
  const state = element('output', `device-${name}-state`)
  const controls = element('div')
  section.append(element('h2', undefined, name), state, controls)

  const drawn = new Map<string, ReturnType<typeof drawControl>>()
  const draw = () => {
    state.textContent = device.describe()
    const present = device.controls()
    const boxes = present.map(control => {
      const {word} = control
      const known = drawn.get(word) ?? drawControl(word, `device-${name}-${word}`, () => device.controls().find(other => other.word === word))
      drawn.set(word, known)
      known.update(control)
      return known.box
    })
    if (boxes.length !== controls.childElementCount || boxes.some((box, index) => controls.children[index] !== box)) controls.replaceChildren(...boxes)
  }
  draw()
  device.onChange(draw)
  return section
}

function phoneAddress(): string {
  const address = new URL(location.href)
  address.searchParams.set('devices', 'phone')
  const inside = address.href
  // The phone takes the link; a reload of this page must not hand it in again.
  address.searchParams.set('devices', '1')
  address.searchParams.delete('link')
  history.replaceState(null, '', address)
  return inside
}

function draw() {
  const desk = element('div')
  desk.className = 'desk'
  const panel = element('div')
  panel.className = 'panel'
  const phone = Object.assign(element('iframe', 'device-phone'), {
    className: 'phone',
    title: 'Phone',
    allow: 'autoplay; clipboard-write; fullscreen; picture-in-picture; screen-wake-lock',
  })

  phone.onload = () => {
    const inside = phone.contentWindow as (Window & {devices?: Devices}) | null
    if (!inside?.devices) return
    const shown = inside.devices.phone
    const turn = () => phone.classList.toggle('landscape', shown.state.locked === 'landscape')
    turn()
    shown.onChange(turn)
    panel.replaceChildren(...Object.entries(inside.devices).map(([name, device]) => drawDevice(name, device as unknown as AnyDevice)))
    inside.addEventListener('restart', () => panel.replaceChildren())
  }
  phone.src = phoneAddress()
  desk.append(element('style', undefined, STYLE), phone, panel)
  document.body.append(desk)
}

/** With `?devices=1` this page is a phone and its panel, and the application runs inside: true, so it must not start here too. */
export function framed(): boolean {
  const wanted = new URLSearchParams(location.search).get('devices')
  if (wanted === 'phone') Object.assign(window, {devices})
  if (wanted !== '1') return false
  draw()
  return true
}
