import {AppRegistry, InteractionManager, StyleSheet} from 'react-native'
import {timer} from './timer/timer'

// Lists draw what lies further down in an idle moment, and a busy browser has none for seconds. With this limit they take turns instead.
const LIST_WORK_MS = 8

// The page already has the colour of the splash. A start that is over by then draws nothing before its first screen.
const SHORT_START_MS = 100

/** Draws a registered component in the page once `ready` has come, or what stands there meanwhile. A phone's system starts it by itself. */
export function runOnPage(name: string, ready: Promise<unknown> = Promise.resolve()) {
  if (typeof document === 'undefined') return
  InteractionManager.setDeadline(LIST_WORK_MS)
  writeStylesWhenUsed()
  // In a browser the root is an element, which the toolkit's types for phones do not know.
  const run = () => AppRegistry.runApplication(name, {rootTag: document.getElementById('root') as never, initialProps: {}})
  void Promise.race([ready, timer.wait(SHORT_START_MS)]).then(run, run)
}

/** The toolkit writes each style into the page as soon as its file is read, though the first screen shows few of them. */
function writeStylesWhenUsed() {
  const writeNow = StyleSheet.create as (styles: Record<string, object>) => Record<string, object>
  const create = (styles: Record<string, object>) => {
    const written = {}
    for (const [name, style] of Object.entries(styles)) {
      const get = () => {
        const value = writeNow({[name]: style})[name]
        Object.defineProperty(written, name, {value})
        return value
      }
      Object.defineProperty(written, name, {get, enumerable: true, configurable: true})
    }
    return written
  }
  Object.assign(StyleSheet, {create})
}
