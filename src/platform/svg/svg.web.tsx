import {type ComponentProps, createElement} from 'react'
import type * as nativeSvg from 'react-native-svg'
import {unstable_createElement} from 'react-native-web'

export type {SvgProps} from 'react-native-svg'

/** The components and props of react-native-svg match the DOM's SVG elements. Only `Svg` needs React Native's styles. */
const element =
  <Props extends object>(name: string) =>
  (props: Props) =>
    createElement(name, props)

/** Hidden from screen readers: the parent has the accessibility label. */
export const Svg = (props: nativeSvg.SvgProps) => unstable_createElement('svg', {'aria-hidden': true, ...props})
export const Circle = element<ComponentProps<typeof nativeSvg.Circle>>('circle')
export const Defs = element<ComponentProps<typeof nativeSvg.Defs>>('defs')
export const G = element<ComponentProps<typeof nativeSvg.G>>('g')
export const Line = element<ComponentProps<typeof nativeSvg.Line>>('line')
export const LinearGradient = element<ComponentProps<typeof nativeSvg.LinearGradient>>('linearGradient')
export const Path = element<ComponentProps<typeof nativeSvg.Path>>('path')
export const RadialGradient = element<ComponentProps<typeof nativeSvg.RadialGradient>>('radialGradient')
export const Rect = element<ComponentProps<typeof nativeSvg.Rect>>('rect')
export const Stop = element<ComponentProps<typeof nativeSvg.Stop>>('stop')
