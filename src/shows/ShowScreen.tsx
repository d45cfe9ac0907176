import {View} from 'react-native'

/** The page of one show. */
export const ShowScreen = () => <View testID="show-screen" />
