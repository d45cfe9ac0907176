import {View} from 'react-native'
import {useFooterHeight} from './footerHeight'

/** Room at the end of a long list, so that its last row scrolls clear of the tab bar and the mini player. */
export const OffsetFooter = () => <View style={{height: useFooterHeight()}} />
