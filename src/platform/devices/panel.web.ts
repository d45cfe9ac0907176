import type {Control, Device, Devices, Line} from './contract'

type AnyDevice = Device<Record<string, unknown>>
const TITLES: Record<keyof Devices, string> = {
  phone: 'Phone',
  network: 'Network',
  links: 'Links',
  notifications: 'Notifications',
  player: 'Player',
  downloads: 'Downloads',
  cast: 'Google Cast',
  airplay: 'AirPlay',
  carplay: 'CarPlay',
  auto: 'Android Auto',
}

type Rendered = {box: HTMLElement; update(now: Control): void}

const STYLE = `
  html, body, #root { height: 100%; margin: 0; overflow: hidden; background: #111416; }
  .desk { position: fixed; inset: 0; display: flex; gap: 16px; padding: 8px; box-sizing: border-box; color: #e8eaeb; font: 13px/1.45 system-ui, sans-serif; color-scheme: dark; }
  .phone { flex: none; width: 390px; height: 844px; max-height: 100%; border: 0; border-radius: 12px; background: #000; }
  .phone.landscape { width: 844px; height: 390px; }
  .scroller { flex: 1; min-width: 0; overflow: auto; scrollbar-width: thin; }
  .panel { columns: 340px 2; column-gap: 12px; }
  .panel section { break-inside: avoid; margin-bottom: 12px; padding: 10px 12px 12px; border-radius: 12px; background: #1d2226; }
  .panel h2 { display: inline; margin: 0 8px 0 0; font-size: 14px; }
  .panel output { color: #9aa4aa; overflow-wrap: anywhere; }
  .controls { display: flex; flex-wrap: wrap; gap: 6px; margin-top: 8px; }
  .panel button, .panel input { box-sizing: border-box; min-height: 28px; padding: 3px 10px; border: 1px solid #3a444b; border-radius: 8px; color: inherit; background: #2a3238; font: inherit; }
  .panel button { cursor: pointer; text-align: left; }
  .panel button:hover { background: #354048; }
  .panel button:focus-visible, .panel input:focus-visible { outline: 2px solid #63cdc7; outline-offset: 1px; }
  .panel button[aria-pressed=true] { border-color: #63cdc7; background: #14504f; }
  .panel input { flex: 1 1 170px; width: 170px; background: #14181b; }
  .lines { flex: 1 1 100%; display: flex; flex-wrap: wrap; gap: 6px; }
  .lines:empty { display: none; }`

const SCREEN = `
  .lines > * { white-space: pre-line; }
  .lines .line { display: flex; align-items: center; gap: 10px; min-height: 44px; padding: 4px 10px; }
  .lines .line > span { flex: 1; overflow-wrap: anywhere; }
  .screen .line[aria-pressed=true] { padding-right: 40px; background: #14504f url('data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 16 16" width="16" height="16" fill="none" stroke="%2363cdc7" stroke-width="2"><path d="M3 9l3 3 7-8"/></svg>') no-repeat right 12px center; }
  .lines small { display: block; color: #9aa4aa; font-size: 12px; }
  .lines img { flex: none; width: 36px; height: 36px; border-radius: 4px; object-fit: cover; }
  .menu .line { min-height: 28px; }
  .screen { align-content: start; height: 330px; padding: 12px; border: 6px solid #000; border-radius: 18px; box-sizing: border-box; overflow: auto; scrollbar-width: thin; background: #0c0e10; }
  .screen > * { flex: 1 1 100%; box-sizing: border-box; }
  .screen button { border: 0; }
  .screen .heading { padding-top: 4px; color: #9aa4aa; font-weight: 600; }
  .screen .tab { flex: 1 1 0; text-align: center; background: none; }
  .screen .tab[aria-pressed=true] { background: #2f3b42; }
  .screen .message, .playing .message { padding: 12px; text-align: center; color: #9aa4aa; }
  .screen .tile { flex: 1 0 70px; max-width: 84px; padding: 4px; font-size: 11px; text-align: center; }
  .screen .tile img { display: block; width: 100%; height: auto; aspect-ratio: 1; margin-bottom: 4px; }`

function element<Tag extends keyof HTMLElementTagNameMap>(tag: Tag, testId?: string, text = ''): HTMLElementTagNameMap[Tag] {
  const made = document.createElement(tag)
  if (testId) made.dataset.testid = testId
  made.textContent = text
  return made
}

const setPressed = (box: HTMLElement, on?: boolean) => (on === undefined ? box.removeAttribute('aria-pressed') : box.setAttribute('aria-pressed', String(on)))

function renderLine({text, detail, picture, look, on, press}: Line, onPress: () => void): HTMLElement {
  const line = element(press ? 'button' : 'div')
  line.className = look ?? 'line'
  if (press) {
    line.onclick = onPress
    setPressed(line, on)
  }
  const words = element('span')
  words.append(element('span', undefined, text)) // an element of its own, because tests look for exactly this text
  if (detail) words.append(element('small', undefined, detail))
  if (picture) line.append(Object.assign(element('img'), {src: picture, alt: ''}))
  line.append(words)
  return line
}

/** Identifies the page on a car's screen by its tabs and title. */
const pageKey = (lines: Line[]) => JSON.stringify(lines.filter(({look}) => look === 'tab' || look === 'heading'))

/** Reuses the element while its control exists: replacing it would lose the cursor of a field, or the button that a test clicks. */
function renderControl(word: string, testId: string, control: () => Control | undefined): Rendered {
  const first = control()
  if (first && 'lines' in first) {
    const box = element('div', testId)
    box.className = `lines ${word}`
    let rendered = ''
    let page = ''
    const pressLine = (index: number) => {
      const now = control()
      if (now && 'lines' in now) now.lines[index]?.press?.()
    }
    const update = (now: Control) => {
      if (!('lines' in now) || JSON.stringify(now.lines) === rendered) return
      rendered = JSON.stringify(now.lines)
      box.replaceChildren(...now.lines.map((line, index) => renderLine(line, () => pressLine(index))))
      const newPage = pageKey(now.lines)
      if (newPage !== page) box.scrollTop = 0
      page = newPage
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
    if (!('press' in now)) return
    box.textContent = now.text ?? now.word
    setPressed(box, now.on)
  }
  return {box, update}
}

function renderDevice(name: string, device: AnyDevice): {section: HTMLElement; update(): void} {
  const section = element('section')
  const state = element('output', `device-${name}-state`)
  const controls = element('div')
  controls.className = 'controls'
  section.append(element('h2', undefined, TITLES[name as keyof Devices]), state, controls)

  const rendered = new Map<string, Rendered>()
  const update = () => {
    state.textContent = device.describe()
    const boxes = device.controls().map(control => {
      const {word} = control
      const known = rendered.get(word) ?? renderControl(word, `device-${name}-${word}`, () => device.controls().find(other => other.word === word))
      rendered.set(word, known)
      known.update(control)
      return known.box
    })
    if (boxes.length !== controls.childElementCount || boxes.some((box, index) => controls.children[index] !== box)) controls.replaceChildren(...boxes)
  }
  return {section, update}
}

function phoneAddress(): string {
  const address = new URL(location.href)
  address.searchParams.set('devices', 'phone')
  const inside = address.href
  // The iframe opens the link. Removed here, so that a reload doesn't open it again.
  address.searchParams.set('devices', '1')
  address.searchParams.delete('link')
  history.replaceState(null, '', address)
  return inside
}

export function renderPanel() {
  const desk = element('div')
  desk.className = 'desk'
  const panel = element('div')
  panel.className = 'panel'
  // Scrolls vertically. With a fixed height, the columns would overflow to the right.
  const scroller = element('div')
  scroller.className = 'scroller'
  scroller.append(panel)
  const phone = Object.assign(element('iframe', 'device-phone'), {
    className: 'phone',
    title: 'Phone',
    allow: `autoplay; clipboard-write; fullscreen; picture-in-picture; screen-wake-lock${'share' in navigator ? '; web-share' : ''}`,
  })

  // Each start of the phone creates its devices again.
  window.addEventListener('phone', () => {
    const inside = phone.contentWindow as (Window & {devices?: Devices}) | null
    if (!inside?.devices) return
    const {devices} = inside
    const {phone: shown} = devices
    const all = Object.keys(TITLES).map(name => [name, devices[name as keyof Devices] as unknown as AnyDevice] as const)
    const present = all.filter(([, {only = shown.state.os}]) => only === shown.state.os)
    const rendered = present.map(([name, device]) => renderDevice(name, device))
    // Devices also show each other's state, such as the phone's volume, so a change re-renders all of them.
    const render = () => {
      phone.classList.toggle('landscape', shown.state.locked === 'landscape')
      for (const {update} of rendered) update()
    }
    render()
    for (const [, device] of present) device.onChange(render)
    panel.replaceChildren(...rendered.map(({section}) => section))
    inside.addEventListener('restart', () => panel.replaceChildren())
  })
  phone.src = phoneAddress()
  desk.append(element('style', undefined, STYLE + SCREEN), phone, scroller)
  document.body.append(desk)
}
