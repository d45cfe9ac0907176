import {View} from 'react-native'
import {useFooterHeight} from './footerHeight'

/** A list footer that keeps the last row from being covered by the tab bar and the mini player. */
export const OffsetFooter = () => <View style={{height: useFooterHeight()}} />
