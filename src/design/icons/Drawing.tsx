import {StyleSheet} from 'react-native'
import {Svg, type SvgProps} from '#/platform/svg/svg'

/** A drawing that fills the view holding it unless it gets a size, which it keeps where there is little room. */
export const Drawing = ({width = '100%', height = '100%', style, ...drawing}: SvgProps) => (
  <Svg viewBox="0 0 24 24" width={width} height={height} style={[styles.drawing, style]} {...drawing} />
)

const styles = StyleSheet.create({drawing: {flexShrink: 0}})

/** The line of the whole icon family, in units of a 24 × 24 drawing. */
const LINE = 1.25

export const LineDrawing = (drawing: SvgProps) => <Drawing fill="none" strokeWidth={LINE} strokeLinecap="round" strokeLinejoin="round" {...drawing} />
