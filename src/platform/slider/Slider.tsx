import NativeSlider from '@react-native-community/slider'
import type {ComponentType} from 'react'
import type {SliderProps} from './contract'

export const Slider: ComponentType<SliderProps> = NativeSlider
