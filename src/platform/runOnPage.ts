import {AppRegistry, InteractionManager} from 'react-native'

// Lists draw what lies further down in an idle moment, and a busy browser has none for seconds. With this limit they take turns instead.
const LIST_WORK_MS = 8

/** Draws a registered component in the page. A phone's system starts it by itself. */
export function runOnPage(name: string) {
  if (typeof document === 'undefined') return
  InteractionManager.setDeadline(LIST_WORK_MS)
  // In a browser the root is an element, which the toolkit's types for phones do not know.
  AppRegistry.runApplication(name, {rootTag: document.getElementById('root') as never, initialProps: {}})
}
