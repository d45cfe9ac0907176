import {setTimeout as sleep} from 'node:timers/promises'
import type {Hands, Name} from '../hands'
import {drag, fingerOn, type Point} from './gestures'
import {sounding} from './modules/player'
import type {Phone} from './phone'
import {coverOf, type Drawn, isWithin, middle, nameOf, sceneOf, textOf, touched} from './scene'
import {isInput, isScroll, isText} from './tree'
import {scrollTo} from './views'

const TIMEOUT_MS = 20_000 // long enough for a busy machine
const POLL_INTERVAL_MS = 40
const PATIENCE_MS = 3000
const SCROLL_INTERVAL_MS = 400

const matches = (name: Name, text: string) => {
  const words = text.trim().replace(/\s+/g, ' ')
  return typeof name === 'string' ? name === words : name.test(words)
}
const boxText = ({x, y, width, height}: Drawn['box']) => `${Math.round(width)} × ${Math.round(height)} at ${Math.round(x)}, ${Math.round(y)}`

const isControl = ({node, props}: Drawn) => isInput(node) || !['text', 'header', 'image', 'none', undefined].includes(props.accessibilityRole ?? props.role)

/** A text that is taller than its view is cut off at the bottom, on both systems. */
function hidesLines({node: {family}}: Drawn): boolean {
  const {height = 0, lines = []} = family.paragraph ?? {}
  return height > family.frame.height + (lines.at(-1)?.height ?? 0) / 2
}

/** User actions on a phone. */
export class PhoneHands implements Hands {
  private scrolledAt = 0

  constructor(
    readonly phone: Phone,
    /** Saves a screenshot if the variable PICTURES is set. */
    readonly picture: (part?: string) => Promise<void> = async () => undefined,
  ) {}

  /** Polls until `check` returns something other than a string. After a timeout it throws that string, which explains the problem. */
  private async waitUntil<T>(check: (waitedMs: number) => T | string): Promise<T> {
    const start = Date.now()
    const end = start + TIMEOUT_MS
    for (;;) {
      this.phone.check()
      const found = check(Date.now() - start)
      if (typeof found !== 'string') return found
      if (Date.now() > end) throw new Error(`${found}\nOn the screen: ${this.texts().join(' | ')}`)
      await sleep(POLL_INTERVAL_MS)
    }
  }

  /** All visible texts and controls. */
  texts(): string[] {
    const scene = sceneOf(this.phone)
    const all = scene.filter(view => (isText(view.node) || isInput(view.node) || isControl(view)) && this.isSeen(scene, view))
    return [
      ...this.phone.dialogs.map(({title}) => `[${title}]`),
      ...new Set(all.map(view => (isControl(view) ? `[${nameOf(view)}]` : textOf(view.node).trim()))),
    ]
  }

  private isSeen(scene: Drawn[], view: Drawn): boolean {
    if (view.visible.width < 1 || view.visible.height < 1 || view.opacity < 0.1) return false
    return !coverOf(scene, view, middle(view.visible))
  }

  private within(scene: Drawn[], testId?: string): Drawn[] {
    if (!testId) return scene
    const outer = scene.filter(view => view.props.testID === testId)
    return scene.filter(view => outer.some(one => isWithin(view, one)))
  }

  /** Prefers controls, then other elements with an accessible name, then plain text. */
  private find(scene: Drawn[], name: Name, testId?: string): Drawn | undefined {
    const named = this.within(scene, testId).filter(view => (view.props.accessible || isInput(view.node)) && matches(name, nameOf(view)))
    const texts = () => this.within(scene, testId).filter(view => isText(view.node) && matches(name, textOf(view.node)))
    for (const candidates of [named.filter(isControl), named, texts()]) {
      const found = candidates.find(view => this.isSeen(scene, view)) ?? candidates.find(view => view.opacity > 0.1)
      if (found) return found
    }
    return undefined
  }

  async see(name: Name, within?: string): Promise<void> {
    await this.waitUntil(waitedMs => {
      const scene = sceneOf(this.phone)
      if (this.phone.dialogs.some(({title = '', message = ''}) => matches(name, title) || matches(name, message))) return true
      const view = this.find(scene, name, within)
      if (!view) return this.lookFurther(scene, name, waitedMs)
      if (this.bringIntoView(view)) return `${name} is out of sight`
      if (this.isSeen(scene, view)) return hidesLines(view) ? `${name} is cut off: it is ${boxText(view.box)}` : true
      this.bringIntoView(view, true)
      return `${name} cannot be seen: it is ${boxText(view.box)}`
    })
  }

  async miss(name: Name, within?: string): Promise<void> {
    await this.waitUntil(() => {
      const scene = sceneOf(this.phone)
      const view = this.find(scene, name, within)
      return view && this.isSeen(scene, view) ? `${name} is still there` : true
    })
  }

  async press(name: Name, within?: string): Promise<void> {
    let last = ''
    const at = await this.waitUntil(waitedMs => {
      const dialog = this.phone.dialogs.at(-1)
      if (dialog) {
        const button = dialog.buttons.find(({text}) => matches(name, text))
        if (!button) return `${name} is under the dialog "${dialog.title}"`
        this.phone.dialogs.pop()
        this.phone.engine.enter(button.press)
        return null
      }
      const scene = sceneOf(this.phone)
      const view = this.find(scene, name, within)
      if (!view) return this.lookFurther(scene, name, waitedMs)
      if (this.bringIntoView(view)) return `${name} is out of reach: it is ${boxText(view.box)}`
      const point = middle(view.visible)
      const where = JSON.stringify(point)
      const isStill = where === last
      last = where
      if (!isStill) return `${name} does not come to rest`
      const findObstacle = this.findObstacle(scene, view, point)
      return findObstacle && this.bringIntoView(view, true) ? `${findObstacle}, and moves` : (findObstacle ?? point)
    })
    if (at) await this.touch(at)
  }

  /** Lists only render rows near the visible ones, so after a while the user scrolls down a bit, and at the end back to the top. */
  private lookFurther(scene: Drawn[], name: Name, waitedMs: number): string {
    if (waitedMs > PATIENCE_MS && Date.now() - this.scrolledAt > SCROLL_INTERVAL_MS) {
      this.scrolledAt = Date.now()
      const lists = scene.filter(view => isScroll(view.node) && this.isSeen(scene, view)).reverse()
      const scrollBy = (by: number) =>
        lists.some(({node: list, visible}) => {
          const {x, y} = list.family.scroll
          scrollTo(this.phone, list, x, y + by * visible.height)
          return list.family.scroll.y !== y
        })
      if (!scrollBy(0.5)) scrollBy(-100)
    }
    return `${name} is not there`
  }

  /** Returns the reason why a touch at this point would not reach the view, or null. */
  private findObstacle(scene: Drawn[], view: Drawn, at: {x: number; y: number}): string | null {
    const {screen, keyboard} = this.phone
    const what = `"${nameOf(view) || textOf(view.node)}" (${boxText(view.box)})`
    if (view.visible.width < 1 || view.visible.height < 1) return `${what} is out of sight`
    if (at.y < screen.insets.top) return `${what} is under the status bar`
    if (at.y > screen.height - screen.insets.bottom) return `${what} is under the system's bar at the foot of the screen`
    if (at.x < screen.insets.left || at.x > screen.width - screen.insets.right) return `${what} is under the system's bar or the camera at the side`
    if (at.y > screen.height - keyboard.height) return `${what} is under the keyboard`
    const hit = touched(scene, at)
    if (!hit || isWithin(hit, view) || isWithin(view, hit)) return null
    return `${what} is under "${nameOf(hit) || hit.props.testID || hit.node.view}" (${boxText(hit.box)})`
  }

  /** Scrolls the view into the visible area, or to its centre if something covers the view. Returns true if anything has scrolled. */
  private bringIntoView(view: Drawn, isCovered = false): boolean {
    const {screen, keyboard} = this.phone
    for (let above = view.above; above; above = above.above) {
      if (!isScroll(above.node)) continue
      const {x, y} = above.node.family.scroll
      const foot = Math.min(above.visible.y + above.visible.height, screen.height - Math.max(keyboard.height, screen.insets.bottom))
      const head = Math.max(above.visible.y, screen.insets.top)
      const end = above.visible.x + above.visible.width
      const point = middle(view.box)
      const by = {
        x: point.x < above.visible.x || point.x > end ? point.x - (above.visible.x + end) / 2 : 0,
        y: isCovered || point.y < head || point.y > foot ? point.y - (head + foot) / 2 : 0,
      }
      if (Math.abs(by.x) + Math.abs(by.y) < 1) continue
      scrollTo(this.phone, above.node, x + by.x, y + by.y)
      const now = above.node.family.scroll
      if (now.x !== x || now.y !== y) return true
    }
    return false
  }

  async touch(at: {x: number; y: number}): Promise<void> {
    const {tree} = this.phone
    const view = touched(sceneOf(this.phone), at)
    if (!view) return
    const {node} = view
    const send = fingerOn(this.phone, view)
    send('topTouchStart', at)
    await sleep(30)
    // No finger holds completely still.
    const end = {x: at.x + 1, y: at.y + 1}
    send('topTouchMove', end)
    send('topTouchEnd', end, true)
    tree.onPressed?.(node)
    if (isInput(node) && node.props.editable !== false) this.phone.keyboard.open(node)
    await sleep(0)
  }

  /** Drags something across the screen, or the list below it. */
  async drag(name: Name, by: Partial<Point>, within?: string): Promise<void> {
    const from = await this.waitUntil(() => {
      const scene = sceneOf(this.phone)
      const view = this.find(scene, name, within)
      if (!view || this.bringIntoView(view)) return `${name} is not there`
      return this.findObstacle(scene, view, middle(view.visible)) ?? middle(view.visible)
    })
    await drag(this.phone, from, {x: 0, y: 0, ...by})
  }

  async type(field: string, text: string): Promise<void> {
    await this.press(field)
    await this.waitUntil(() => (this.phone.keyboard.focused ? true : `${field} takes no text`))
    this.phone.keyboard.clear()
    for (const letter of text) {
      this.phone.keyboard.write(letter)
      await sleep(0)
    }
    await this.waitUntil(() => {
      const scene = sceneOf(this.phone)
      const view = scene.find(({node}) => node.family === this.phone.keyboard.focused?.family)
      return (view && this.findObstacle(scene, view, middle(view.visible))) ?? true
    })
  }

  /** Picks a date in the system's date picker. On iOS this doesn't close it. */
  async pickDate(date: Date): Promise<void> {
    const pick = await this.waitUntil(() => this.phone.pickDate ?? 'There is no date picker')
    pick(date)
  }

  /** The back button on Android, a swipe from the edge on iOS. */
  async back(): Promise<void> {
    this.phone.back()
    await sleep(0)
  }

  async hear(second: number): Promise<number> {
    return this.waitUntil(() => {
      const player = sounding(this.phone)
      if (!player) return 'Nothing sounds'
      return player.currentTime >= second ? player.currentTime : `It is at second ${player.currentTime}`
    })
  }

  async silence(): Promise<void> {
    await this.waitUntil(() => (sounding(this.phone) ? 'It still sounds' : true))
  }

  /** Kills the application without any events, and starts it again. */
  async restart(): Promise<void> {
    this.phone.kill()
    this.phone.start()
  }
}
