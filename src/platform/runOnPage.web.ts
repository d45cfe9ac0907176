import {AppRegistry, StyleSheet} from 'react-native'
import {InteractionManager} from 'react-native-web'
import {timer} from './timer/timer'

// Lists render the rows below the screen when idle, which a busy browser may not be for seconds. With this deadline they don't wait for that.
const LIST_WORK_MS = 8

// The page already has the color of the splash screen. A start that takes no longer than this renders only the first screen.
const SHORT_START_MS = 100

/** Renders a registered component once `ready` has settled, but after `SHORT_START_MS` at the latest. */
export function runOnPage(name: string, ready: Promise<unknown> = Promise.resolve()) {
  InteractionManager.setDeadline(LIST_WORK_MS)
  makeStylesLazy()
  // In a browser `rootTag` is an element, which React Native's types don't allow.
  const run = () => AppRegistry.runApplication(name, {rootTag: document.getElementById('root') as never, initialProps: {}})
  void Promise.race([ready, timer.wait(SHORT_START_MS)]).then(run, run)
}

/** Makes `StyleSheet.create` lazy. React Native for Web would insert the CSS of each module on import, though the first screen uses little of it. */
function makeStylesLazy() {
  const createNow = StyleSheet.create as (styles: Record<string, object>) => Record<string, object>
  const create = (styles: Record<string, object>) => {
    const lazyStyles = {}
    for (const [name, style] of Object.entries(styles)) {
      const get = () => {
        const value = createNow({[name]: style})[name]
        Object.defineProperty(lazyStyles, name, {value})
        return value
      }
      Object.defineProperty(lazyStyles, name, {get, enumerable: true, configurable: true})
    }
    return lazyStyles
  }
  Object.assign(StyleSheet, {create})
}
