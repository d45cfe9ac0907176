import {Fragment, type ReactNode} from 'react'
import type {StyleProp, TextStyle} from 'react-native'
import {openUrl} from '#/core/openUrl'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {useFace} from '#/design/tokens/faces'
import {DEFAULT_FONT} from '#/design/tokens/fonts'
import type {TextStyleName} from '#/design/tokens/textStyles'
import {type Piece, readFragment} from './fragment'
import {TextTruncator, type TextTruncatorProps} from './TextTruncator'

type TruncateProps = Omit<TextTruncatorProps, 'children' | 'onExpandCallback' | 'testID'>

type HTMLProps = {
  html?: string | null
  textStyle?: TextStyleName
  /** Given, the fragment is drawn in a `TextTruncator`. */
  truncateProps?: TruncateProps
  /** Called when the listener expands truncated text. */
  callback?: () => void
  centerText?: boolean
  maxFontSizeMultiplier?: number
  /** An empty line after every paragraph. */
  forceParagraphBreaks?: boolean
  /** Of the truncator. */
  testID?: string
}

const bold: TextStyle = {fontFamily: DEFAULT_FONT.FONT_700}
const looks: Record<string, TextStyle | undefined> = {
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

/** Draws a fragment of HTML as text of ours. */
export function HTML({html, textStyle, truncateProps, callback, centerText = false, maxFontSizeMultiplier, forceParagraphBreaks = false, testID}: HTMLProps) {
  // Until it is there bold words are drawn like those around them: a sentence with holes says nothing.
  const hasBold = useFace(bold.fontFamily)
  if (!html) return null
  const sized = {textStyle, maxFontSizeMultiplier}
  const centered: StyleProp<TextStyle> = centerText && {textAlign: 'center'}

  // The last line needs no end: an empty line after it would count as text that is still to come.
  const draw = (pieces: Piece[], endsText: boolean): ReactNode =>
    pieces.map((piece, index) => {
      const isLast = endsText && index === pieces.length - 1
      // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of a text never change places
      if (typeof piece === 'string') return <Fragment key={index}>{piece}</Fragment>
      const {tag, href, marker, pieces: inner} = piece
      return (
        // biome-ignore lint/suspicious/noArrayIndexKey: as above
        <Text key={index} {...sized} style={[(hasBold || looks[tag] !== bold) && looks[tag], centered]} onPress={tag === 'a' ? () => openUrl(href) : undefined}>
          {marker}
          {draw(inner, isLast)}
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
        {draw(pieces, true)}
      </Text>
    )
  return (
    <TextTruncator {...truncateProps} onExpandCallback={callback} testID={testID}>
      {draw(pieces, true)}
    </TextTruncator>
  )
}
