import {Text, type TextProps} from '#/design/Text'

type StatTextProps = Omit<TextProps, 'maxFontSizeMultiplier' | 'ignoreBoldTextFromAccessibility' | 'adjustsFontSizeToFit'> & {
  /** The text shrinks until it fits this number of lines. */
  fitLines?: number
}

/** Text of the year in review, which is a picture as much as a page: it is as large as it was drawn. */
export const StatText = ({fitLines, ...text}: StatTextProps) => (
  <Text maxFontSizeMultiplier={1} ignoreBoldTextFromAccessibility {...(fitLines && {adjustsFontSizeToFit: true, numberOfLines: fitLines})} {...text} />
)
