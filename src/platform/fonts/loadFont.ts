import {loadAsync} from 'expo-font'
import type {LoadFont} from './contract'

export const loadFont: LoadFont = (family, file) => loadAsync(family, file)
