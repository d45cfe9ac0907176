import {CastButton as SdkButton} from 'react-native-google-cast'
import type {CastButtonProps} from './contract'

/** The SDK renders the button and opens its own device picker. */
export const CastButton = ({style, ...props}: CastButtonProps) => <SdkButton {...props} style={style as object} accessible accessibilityRole="button" />
