import {StyleSheet} from 'react-native'
import {Svg, type SvgProps} from '#/platform/svg/svg'

/** An SVG that fills its parent by default. With a size, it does not shrink in a flex row. */
export const Drawing = ({width = '100%', height = '100%', style, ...drawing}: SvgProps) => (
  <Svg viewBox="0 0 24 24" width={width} height={height} style={[styles.drawing, style]} {...drawing} />
)

const styles = StyleSheet.create({drawing: {flexShrink: 0}})

/** Stroke width of all icons, for a 24 × 24 view box. */
const STROKE_WIDTH = 1.25

export const LineDrawing = (drawing: SvgProps) => <Drawing fill="none" strokeWidth={STROKE_WIDTH} strokeLinecap="round" strokeLinejoin="round" {...drawing} />
