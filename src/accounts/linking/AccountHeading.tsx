import {View} from 'react-native'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text} from '#/design/Text'
import {authStyles} from '#/design/tokens/authStyles'

export const AccountHeading = ({text, testID}: {text: string; testID?: string}) => (
  <View style={authStyles.divider}>
    <Text style={authStyles.headerText} accessibilityRole={AccessibilityRole.HEADER} testID={testID}>
      {text}
    </Text>
  </View>
)
