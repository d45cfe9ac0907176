import {createElement} from 'react'
import {AppRegistry, Text} from 'react-native'

AppRegistry.registerComponent('brimola', () => () => createElement(Text, null, 'Brimola'))
if (typeof document !== 'undefined') AppRegistry.runApplication('brimola', {rootTag: document.getElementById('root')})
