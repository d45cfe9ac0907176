import type {Phone} from './phone'
import {type Family, isScroll, propsOf, type ShadowNode} from './tree'
import {scrollTo} from './views'

const SHARE = 0.4 // of the screen

/** The system's keyboard, and the field that it writes into. */
export class Keyboard {
  private field: ShadowNode['family'] | null = null
  height = 0

  constructor(private readonly phone: Phone) {}

  get focused(): ShadowNode | null {
    return this.field?.shown ?? null
  }

  open(node: ShadowNode): void {
    if (this.field === node.family) return
    const last = this.focused
    if (last) this.phone.tree.emit(last, 'topBlur', {text: last.family.state.text})
    this.field = node.family
    this.phone.tree.emit(node, 'topFocus', {text: node.family.state.text})
    this.rise(Math.round(this.phone.screen.height * SHARE))
  }

  /** The screen of the field has gone under another one. iOS takes the keyboard away with it, Android leaves it standing. */
  abandon(within: (family: Family) => boolean): void {
    const node = this.focused
    if (!node || !within(node.family)) return
    if (this.phone.os === 'ios') this.close(node)
    else {
      this.field = null
      this.phone.tree.emit(node, 'topBlur', {text: node.family.state.text})
    }
  }

  /** Android's back press takes it away and leaves the field as it is. */
  hide(): void {
    this.rise(0)
  }

  close(node = this.focused): void {
    if (!node || this.field !== node.family) return
    this.field = null
    this.phone.tree.emit(node, 'topEndEditing', {text: node.family.state.text})
    this.phone.tree.emit(node, 'topBlur', {text: node.family.state.text})
    this.phone.engine.later(() => !this.field && this.rise(0))
  }

  /** The field has left the screen. */
  lose(node: ShadowNode): void {
    if (this.field !== node.family) return
    this.field = null
    this.phone.engine.later(() => !this.field && this.rise(0))
  }

  /** Takes away all that the field holds. */
  clear(): void {
    const node = this.focused
    if (node && textOf(node).text) this.change(node, '')
  }

  private change(node: ShadowNode, text: string): void {
    const {state} = node.family
    state.text = text
    state.count = (state.count ?? 0) + 1
    this.phone.tree.emit(node, 'topChange', {text, eventCount: state.count}, 1)
    this.follow()
  }

  /** A scroll view keeps the field that is written into within its own frame. It knows nothing of the keyboard. */
  follow(): void {
    const node = this.focused
    if (!node) return
    const {tree} = this.phone
    const box = tree.boxOf(node.family)
    for (let at = node.family.parent; at; at = at.parent) {
      if (!at.shown || !isScroll(at.shown) || at.shown.props.horizontal) continue
      const frame = tree.boxOf(at)
      const below = box.y + box.height - (frame.y + frame.height)
      const above = frame.y - box.y
      if (below > 0) scrollTo(this.phone, at.shown, at.scroll.x, at.scroll.y + below)
      else if (above > 0) scrollTo(this.phone, at.shown, at.scroll.x, at.scroll.y - above)
      return
    }
  }

  write(text: string): void {
    const node = this.focused
    if (!node || propsOf(node).editable === false) throw new Error('The keyboard writes into no field.')
    const state = textOf(node)
    const most = node.props.maxLength ?? Number.POSITIVE_INFINITY
    for (const letter of text) {
      if (state.text.length >= most) break
      this.phone.tree.emit(node, 'topKeyPress', {key: letter})
      this.change(node, state.text + letter)
    }
  }

  /** The key at its lower end: "done", "next" or "go". */
  submit(): void {
    const node = this.focused
    if (!node) return
    this.phone.tree.emit(node, 'topSubmitEditing', {text: node.family.state.text}, 1)
    if (node.props.submitBehavior !== 'submit' && node.props.blurOnSubmit !== false) this.close(node)
  }

  private rise(height: number): void {
    // iOS tells of it for each field, Android only when it rises or falls.
    if (this.height === height && (height === 0 || this.phone.os === 'android')) return
    const {width, height: screen, insets} = this.phone.screen
    // Android counts from the upper edge of the system's bar.
    const bar = this.phone.os === 'android' ? insets.bottom : 0
    const at = (covered: number) => ({screenX: 0, screenY: screen - covered, width, height: Math.max(covered - bar, 0)})
    const event = {startCoordinates: at(this.height), endCoordinates: at(height), duration: 250, easing: 'keyboard', isEventFromThisApp: true}
    this.height = height
    const what = height > 0 ? 'Show' : 'Hide'
    if (this.phone.os === 'ios') {
      this.phone.emit(`keyboardWill${what}`, event)
      this.phone.emit('keyboardWillChangeFrame', event)
    }
    this.phone.engine.later(() => this.phone.emit(`keyboardDid${what}`, event), 50)
  }
}

/** The field's text, where the script has set another one since the last letter. */
function textOf({family, props}: ShadowNode): ShadowNode['family']['state'] {
  const {state} = family
  if (props.text !== undefined && (props.mostRecentEventCount ?? 0) >= (state.count ?? 0)) state.text = props.text
  return state
}
