import {StyleSheet} from 'react-native'
import loadingRing from '#/assets/gifs/loading-ring.gif'
import {Image} from './Image'

/** A spinner over a control, while its press is being handled. */
export const WaitingRing = () => <Image local source={loadingRing} style={StyleSheet.absoluteFill} testID="waiting-ring" />
