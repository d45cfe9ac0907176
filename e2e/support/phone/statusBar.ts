import type {Phone} from './phone'
import type {Props, ShadowNode} from './tree'

/** The style and the visibility of the system's clock and symbols. */
export type StatusBar = {isLight: boolean; isHidden: boolean}

const findStack = (node: ShadowNode): ShadowNode | undefined => {
  if (node.view === 'RNSScreenStack') return node
  for (const child of node.children) {
    const found = child.props.activityState === 0 ? undefined : findStack(child)
    if (found) return found
  }
  return undefined
}

/** The value of the innermost visible screen that has one. */
function optionOf(name: string, within: ShadowNode): Props[string] {
  const screen = findStack(within)?.children.at(-1)
  return screen && (optionOf(name, screen) ?? screen.props[name])
}

/** iOS asks the screens of a native stack, and no longer React Native's `StatusBar`. Without an answer its text is dark, as the phone is in light mode. */
export function statusBarOf({os, tree, statusBar}: Phone): StatusBar {
  if (os === 'android' || !findStack(tree.root)) return statusBar
  return {isLight: optionOf('statusBarStyle', tree.root) === 'light', isHidden: optionOf('statusBarHidden', tree.root) === true}
}
