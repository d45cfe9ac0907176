import type {Phone} from './phone'
import {type Family, isScroll, propsOf, type ShadowNode} from './tree'
import {scrollTo} from './views'

const SHARE = 0.4 // of the screen
const MIN_HEIGHT = 260 // with the row of suggestions

/** The system keyboard and the focused field. */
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
    this.setHeight(Math.max(MIN_HEIGHT, Math.round(this.phone.screen.height * SHARE)))
  }

  /** Blurs the field when another screen covers it. iOS then hides the keyboard, Android leaves it open. */
  abandon(within: (family: Family) => boolean): void {
    const node = this.focused
    if (!node || !within(node.family)) return
    if (this.phone.os === 'ios') this.close(node)
    else {
      this.field = null
      this.phone.tree.emit(node, 'topBlur', {text: node.family.state.text})
    }
  }

  /** Android's back button hides the keyboard, but the field keeps the focus. */
  hide(): void {
    this.setHeight(0)
  }

  close(node = this.focused): void {
    if (!node || this.field !== node.family) return
    this.field = null
    this.phone.tree.emit(node, 'topEndEditing', {text: node.family.state.text})
    this.phone.tree.emit(node, 'topBlur', {text: node.family.state.text})
    this.phone.engine.later(() => !this.field && this.setHeight(0))
  }

  /** Called when the field has been unmounted. */
  lose(node: ShadowNode): void {
    if (this.field !== node.family) return
    this.field = null
    this.phone.engine.later(() => !this.field && this.setHeight(0))
  }

  /** Clears the field. */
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

  /** Scrolls the focused field into the frame of its scroll view, as both systems do. This ignores the keyboard. */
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
    const maxLength = node.props.maxLength ?? Number.POSITIVE_INFINITY
    for (const letter of text) {
      if (state.text.length >= maxLength) break
      this.phone.tree.emit(node, 'topKeyPress', {key: letter})
      this.change(node, state.text + letter)
    }
  }

  /** Presses the return key: "done", "next" or "go". */
  submit(): void {
    const node = this.focused
    if (!node) return
    this.phone.tree.emit(node, 'topSubmitEditing', {text: node.family.state.text}, 1)
    if (node.props.submitBehavior !== 'submit' && node.props.blurOnSubmit !== false) this.close(node)
  }

  private setHeight(height: number): void {
    // iOS sends events for each field, Android only when the keyboard opens or closes.
    if (this.height === height && (height === 0 || this.phone.os === 'android')) return
    const {width, height: screen, insets} = this.phone.screen
    // On Android the height excludes the navigation bar.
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

/** The field's text, updated if the script has set another value since the last key press. */
function textOf({family, props}: ShadowNode): ShadowNode['family']['state'] {
  const {state} = family
  if (props.text !== undefined && (props.mostRecentEventCount ?? 0) >= (state.count ?? 0)) state.text = props.text
  return state
}
