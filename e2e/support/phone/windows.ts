import type {Phone} from './phone'
import {type Family, isWindow, type ShadowNode} from './tree'

type Window = {of: Family; presenter: Family; isClosing: boolean}

/** How long iOS takes for a modal, which is shorter than on a phone, to keep the tests fast. */
const SLIDE_MS = 100
const NEXT_FRAMES_MS = 30

/** The native modals: view controllers on iOS, dialogs on Android. */
export class Windows {
  private all: Window[] = []

  constructor(private readonly phone: Phone) {}

  /** The open ones, newest last. */
  get open(): ShadowNode[] {
    return this.all.flatMap(({of, isClosing}) => (of.shown && !isClosing ? of.shown : []))
  }

  /** On iOS each view controller presents one other at a time. It ignores a second one, also while the first one closes, and reports nothing. */
  present(node: ShadowNode): void {
    const {phone, all} = this
    let presenter = node.family.parent
    while (presenter?.parent && !(presenter.shown && isWindow(presenter.shown))) presenter = presenter.parent
    if (!presenter || (phone.os === 'ios' && all.some(other => other.presenter === presenter))) return
    all.push({of: node.family, presenter, isClosing: false})
    phone.engine.later(() => node.family.shown && phone.tree.emit(node.family.shown, 'topShow'), durationOf(node))
  }

  dismiss(node: ShadowNode): void {
    const {phone} = this
    const window = this.all.find(({of}) => of === node.family)
    if (!window) return
    const remove = () => {
      this.all = this.all.filter(({of, presenter}) => of !== window.of && presenter !== window.of)
    }
    if (phone.os === 'android') {
      remove()
      return
    }
    window.isClosing = true
    phone.engine.later(() => {
      remove()
      if (node.family.shown) phone.tree.emit(node.family.shown, 'topDismiss')
    }, durationOf(node))
  }
}

const durationOf = ({props: {animationType = 'none'}}: ShadowNode) => (animationType === 'none' ? NEXT_FRAMES_MS : SLIDE_MS)
