import {Fragment} from 'react'
import {type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle} from 'react-native'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import type {TextStyleName} from '#/design/tokens/textStyles'

type Element = string | null | undefined

type DotSeparatedTextProps = {
  elementOne?: Element
  elementTwo?: Element
  /** Not rendered without one of the others. */
  elementThree?: Element
  textStyle?: TextStyleName
  elementOneTestID?: string
  elementTwoTestID?: string
  elementThreeTestID?: string
  accessibilityLabelOne?: string
  accessibilityLabelTwo?: string
  accessibilityLabelThree?: string
  overrideStyle?: StyleProp<TextStyle>
  overrideDotStyle?: StyleProp<ViewStyle>
  containerStyle?: StyleProp<ViewStyle>
}

export function DotSeparatedText({textStyle = 'bodyMuted12', overrideStyle, overrideDotStyle, containerStyle, ...props}: DotSeparatedTextProps) {
  if (!props.elementOne && !props.elementTwo) return null
  const shown = [
    {name: 'one', text: props.elementOne, testID: props.elementOneTestID, label: props.accessibilityLabelOne},
    {name: 'two', text: props.elementTwo, testID: props.elementTwoTestID, label: props.accessibilityLabelTwo},
    {name: 'three', text: props.elementThree, testID: props.elementThreeTestID, label: props.accessibilityLabelThree},
  ].filter(({text}) => text)
  return (
    <View style={[styles.row, containerStyle]}>
      {shown.map(({name, text, testID, label}, index) => (
        <Fragment key={name}>
          {index > 0 && <View style={[styles.dot, overrideDotStyle]} />}
          <Text textStyle={textStyle} style={overrideStyle} maxFontSizeMultiplier={1.25} testID={testID} accessibilityLabel={label}>
            {text}
          </Text>
        </Fragment>
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center'},
  dot: {width: 3, height: 3, borderRadius: 5, margin: 5, backgroundColor: colors.CloudyBlue},
})
