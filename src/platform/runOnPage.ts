import {AppRegistry} from 'react-native'

/** Draws a registered component in the page. A phone's system starts it by itself. */
export function runOnPage(name: string) {
  if (typeof document === 'undefined') return
  // In a browser the root is an element, which the toolkit's types for phones do not know.
  AppRegistry.runApplication(name, {rootTag: document.getElementById('root') as never, initialProps: {}})
}
