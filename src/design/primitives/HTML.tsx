import {Fragment, type ReactNode} from 'react'
import type {StyleProp, TextStyle} from 'react-native'
import {openUrl} from '#/core/openUrl'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {DEFAULT_FONT} from '#/design/tokens/fonts'
import {useFont} from '#/design/tokens/loadFonts'
import type {TextStyleName} from '#/design/tokens/textStyles'
import {type Piece, readFragment} from './fragment'
import {TextTruncator, type TextTruncatorProps} from './TextTruncator'

type TruncateProps = Omit<TextTruncatorProps, 'children' | 'onExpandCallback' | 'testID'>

type HTMLProps = {
  html?: string | null
  textStyle?: TextStyleName
  /** If set, the text is rendered in a `TextTruncator`. */
  truncateProps?: TruncateProps
  /** Called when the user expands truncated text. */
  callback?: () => void
  centerText?: boolean
  maxFontSizeMultiplier?: number
  /** An empty line after every paragraph. */
  forceParagraphBreaks?: boolean
  /** Test ID of the truncator. */
  testID?: string
}

const bold: TextStyle = {fontFamily: DEFAULT_FONT.FONT_700}
const tagStyles: Record<string, TextStyle | undefined> = {
  a: {color: colors.LightBlue, textDecorationLine: 'none'},
  em: {fontStyle: 'italic'},
  i: {fontStyle: 'italic'},
  u: {textDecorationLine: 'underline'},
  strong: bold,
  b: bold,
  th: bold,
  h1: bold,
  h2: bold,
  h3: bold,
  h4: bold,
  h5: bold,
  h6: bold,
}
const endsLine = /^(p|li|div|section|article|header|footer|blockquote|pre|tr|h[1-6])$/

/** Renders a fragment of HTML with `Text` components. */
export function HTML({html, textStyle, truncateProps, callback, centerText = false, maxFontSizeMultiplier, forceParagraphBreaks = false, testID}: HTMLProps) {
  // Until the bold font has loaded, render bold words in the regular one. `Text` would hide them and leave gaps in the sentence.
  const isBoldReady = useFont(bold.fontFamily)
  if (!html) return null
  const sized = {textStyle, maxFontSizeMultiplier}
  const centered: StyleProp<TextStyle> = centerText && {textAlign: 'center'}

  // No line break after the last line: the truncator would count it as one more line.
  const renderPieces = (pieces: Piece[], endsText: boolean): ReactNode =>
    pieces.map((piece, index) => {
      const isLast = endsText && index === pieces.length - 1
      // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of a text are never reordered
      if (typeof piece === 'string') return <Fragment key={index}>{piece}</Fragment>
      const {tag, href, marker, pieces: inner} = piece
      const tagStyle = tagStyles[tag]
      return (
        // biome-ignore lint/suspicious/noArrayIndexKey: as above
        <Text key={index} {...sized} style={[(isBoldReady || tagStyle !== bold) && tagStyle, centered]} onPress={tag === 'a' ? () => openUrl(href) : undefined}>
          {marker}
          {renderPieces(inner, isLast)}
          {endsLine.test(tag) && !isLast && '\n'}
          {tag === 'p' && forceParagraphBreaks && !isLast && '\n'}
        </Text>
      )
    })

  const pieces = readFragment(html)
  if (!pieces.length) return null
  if (!truncateProps)
    return (
      <Text {...sized} style={centered}>
        {renderPieces(pieces, true)}
      </Text>
    )
  return (
    <TextTruncator {...truncateProps} onExpandCallback={callback} testID={testID}>
      {renderPieces(pieces, true)}
    </TextTruncator>
  )
}
