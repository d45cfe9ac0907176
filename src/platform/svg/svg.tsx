export {Circle, Defs, default as Svg, G, Line, LinearGradient, Path, RadialGradient, Rect, Stop, type SvgProps} from 'react-native-svg'
