import {View, type ViewProps} from 'react-native'
import {Right} from '#/design/icons/app/Right'
import {colors} from '#/design/tokens/colors'

/** There are more logos than the strip shows. */
export const MoreOptionsIndicator = (view: ViewProps) => (
  <View style={{width: 24, height: 24, backgroundColor: colors.PrimaryBackground}} {...view}>
    <Right />
  </View>
)
