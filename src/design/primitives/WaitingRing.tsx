import {StyleSheet} from 'react-native'
import loadingRing from '#/assets/gifs/loading-ring.gif'
import {Image} from './Image'

/** Lies over a control whose press is at work. */
export const WaitingRing = () => <Image local source={loadingRing} style={StyleSheet.absoluteFill} testID="waiting-ring" />
