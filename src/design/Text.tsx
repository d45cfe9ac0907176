import {useContext} from 'react'
import {Text as PlatformText, type TextProps as PlatformTextProps, StyleSheet, type TextStyle} from 'react-native'
import {decode} from '#/core/text'
import {phone} from '#/platform/phone/phone'
import {AccessibilityInfoContext} from './accessibility/contexts'
import {AccessibilityRole} from './accessibility/vocabulary'
import {ShrinkingText} from './ShrinkingText'
import {useFace} from './tokens/faces'
import {DEFAULT_FONT} from './tokens/fonts'
import {type TextStyleName, textStyles} from './tokens/textStyles'

export type TextProps = Omit<PlatformTextProps, 'maxFontSizeMultiplier'> & {
  /** Drawn when there are no children. */
  text?: string
  textStyle?: TextStyleName
  decodeXmlEntities?: boolean
  /** 0: grows with the system's font size without a limit. */
  maxFontSizeMultiplier?: number
  ignoreBoldTextFromAccessibility?: boolean
}

/** The largest factor by which the system's font size enlarges text that sets no other. */
export const MAX_FONT_SCALE = 1.5

/** A browser does not enlarge text by itself. */
function enlarged({fontSize, lineHeight}: TextStyle, limit: number): TextStyle | undefined {
  const scale = limit ? Math.min(phone.fontScale(), limit) : phone.fontScale()
  if (phone.scalesText || scale === 1) return undefined
  return {fontSize: fontSize && fontSize * scale, ...(lineHeight && {lineHeight: lineHeight * scale})}
}

export function Text({
  children,
  text,
  textStyle = 'body14',
  style,
  decodeXmlEntities = false,
  maxFontSizeMultiplier = MAX_FONT_SCALE,
  numberOfLines = 0,
  ignoreBoldTextFromAccessibility = false,
  ...rest
}: TextProps) {
  const boldTextEnabled = useContext(AccessibilityInfoContext)?.boldTextEnabled
  const isBold = boldTextEnabled && !ignoreBoldTextFromAccessibility
  const drawn = StyleSheet.flatten([textStyles[textStyle] ?? textStyles.body14, style, isBold && {fontFamily: DEFAULT_FONT.FONT_700}])
  const hasFace = useFace(drawn.fontFamily)

  let content = children || text
  if (decodeXmlEntities && content) {
    if (typeof content !== 'string') {
      throw new Error(`Text component can only decode XML entities with pure string children, invalid child type ${typeof content}`)
    }
    content = decode(content)
  }

  // Text that can be pressed is a link, which a keyboard reaches too.
  const link = rest.onPress && {accessibilityRole: AccessibilityRole.LINK, focusable: true}

  if (!hasFace) return null
  const View = rest.adjustsFontSizeToFit && !phone.scalesText ? ShrinkingText : PlatformText
  return (
    <View
      {...link}
      {...rest}
      style={[drawn, enlarged(drawn, maxFontSizeMultiplier)]}
      maxFontSizeMultiplier={maxFontSizeMultiplier}
      numberOfLines={numberOfLines}
    >
      {content}
    </View>
  )
}
