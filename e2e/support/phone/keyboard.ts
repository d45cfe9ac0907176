import type {Phone} from './phone'
import {propsOf, type ShadowNode} from './tree'

const HEIGHT = {ios: 336, android: 300}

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
    if (this.height === 0) this.rise(HEIGHT[this.phone.os])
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
    if (node && follow(node).text) this.change(node, '')
  }

  private change(node: ShadowNode, text: string): void {
    const {state} = node.family
    state.text = text
    state.count = (state.count ?? 0) + 1
    this.phone.tree.emit(node, 'topChange', {text, eventCount: state.count}, 1)
  }

  write(text: string): void {
    const node = this.focused
    if (!node || propsOf(node).editable === false) throw new Error('The keyboard writes into no field.')
    const state = follow(node)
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
    if (this.height === height) return
    const {width, height: screen} = this.phone.screen
    const at = (covered: number) => ({screenX: 0, screenY: screen - covered, width, height: covered})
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
function follow({family, props}: ShadowNode): ShadowNode['family']['state'] {
  const {state} = family
  if (props.text !== undefined && (props.mostRecentEventCount ?? 0) >= (state.count ?? 0)) state.text = props.text
  return state
}
