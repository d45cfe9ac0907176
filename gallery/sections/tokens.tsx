import {StyleSheet, type TextStyle, View} from 'react-native'
import {Text, type TextProps} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {type TextStyleName, textStyles} from '#/design/tokens/textStyles'
import {breakable, type Section} from '../Specimen'

const names = Object.keys(textStyles) as TextStyleName[]
const isOfStatistics = (name: string) => name.startsWith('listeningStats')

const DARK: unknown[] = [undefined, colors.Black, colors.ModalDarkText, colors.Obsidian]
const isDark = (name: TextStyleName) => DARK.includes(StyleSheet.flatten<TextStyle>(textStyles[name])?.color)

const TextStyles = ({of, sample, ...text}: {of: TextStyleName[]; sample?: string} & TextProps) => (
  <View>
    {of.map(name => (
      <View key={name} style={[styles.textStyle, isDark(name) && styles.light]}>
        <Text textStyle={name} {...text}>
          {sample ?? breakable(name)}
        </Text>
      </View>
    ))}
  </View>
)

const Palette = () => (
  <View style={styles.palette}>
    {Object.entries(colors).map(([name, value]) => (
      <View key={name} style={styles.color}>
        <View style={[styles.swatch, {backgroundColor: value}]} />
        <Text textStyle="body10" maxFontSizeMultiplier={1}>
          {breakable(name)}
        </Text>
      </View>
    ))}
  </View>
)

export const sections: Section[] = [
  {title: 'Colours', render: () => <Palette />},
  {title: 'Text styles', render: () => <TextStyles of={names.filter(name => !isOfStatistics(name))} />},
  {
    title: 'Text styles of the statistics',
    render: () => <TextStyles of={names.filter(isOfStatistics)} sample="TOP 5" maxFontSizeMultiplier={1} ignoreBoldTextFromAccessibility />,
  },
]

const styles = StyleSheet.create({
  textStyle: {paddingVertical: 4, paddingHorizontal: 8},
  light: {backgroundColor: colors.ModalBackground},
  palette: {flexDirection: 'row', flexWrap: 'wrap', gap: 8},
  color: {width: 82},
  swatch: {height: 36, borderRadius: 4, borderWidth: 1, borderColor: colors.Divider},
})
