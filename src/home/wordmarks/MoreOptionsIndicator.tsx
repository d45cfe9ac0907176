import {View, type ViewProps} from 'react-native'
import {Right} from '#/design/icons/app/Right'
import {colors} from '#/design/tokens/colors'

/** An arrow at the end of the logos, if the user can scroll to more. */
export const MoreOptionsIndicator = (view: ViewProps) => (
  <View style={{width: 24, height: 24, backgroundColor: colors.PrimaryBackground}} {...view}>
    <Right />
  </View>
)
