import {Text, type TextProps} from '#/design/Text'

type StatTextProps = Omit<TextProps, 'maxFontSizeMultiplier' | 'ignoreBoldTextFromAccessibility' | 'adjustsFontSizeToFit'> & {
  /** The text shrinks until it fits this number of lines. */
  fitLines?: number
}

/** Text with a fixed size: it ignores the system's text size, because the layout of the stats pages is fixed too. */
export const StatText = ({fitLines, ...text}: StatTextProps) => (
  <Text maxFontSizeMultiplier={1} ignoreBoldTextFromAccessibility {...(fitLines && {adjustsFontSizeToFit: true, numberOfLines: fitLines})} {...text} />
)
