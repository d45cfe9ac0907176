import {CastButton as KitButton} from 'react-native-google-cast'
import type {CastButtonProps} from './contract'

/** The system draws it, and opens its own chooser. */
export const CastButton = ({style, ...props}: CastButtonProps) => <KitButton {...props} style={style as object} accessible accessibilityRole="button" />
