import {useContext} from 'react'
import {Text as PlatformText, type TextProps as PlatformTextProps, StyleSheet, type TextStyle} from 'react-native'
import {decode} from '#/core/text'
import {phone} from '#/platform/phone/phone'
import {AccessibilityInfoContext} from './accessibility/contexts'
import {AccessibilityRole} from './accessibility/vocabulary'
import {ShrinkingText} from './ShrinkingText'
import {DEFAULT_FONT, MAX_FONT_SCALE} from './tokens/fonts'
import {useFont} from './tokens/loadFonts'
import {type TextStyleName, textStyles} from './tokens/textStyles'

export type TextProps = Omit<PlatformTextProps, 'maxFontSizeMultiplier'> & {
  /** Rendered when there are no children. */
  text?: string
  textStyle?: TextStyleName
  decodeXmlEntities?: boolean
  /** 0: no limit. */
  maxFontSizeMultiplier?: number
  ignoreBoldTextFromAccessibility?: boolean
}

// Browsers shrink text in a flex row by default, phones don't. Same layout on both, or layout faults would only show on phones.
const phoneLayout: TextStyle | undefined = phone.scalesText ? undefined : {flexShrink: 0, maxWidth: '100%'}

/** Does in a browser what phones do natively: apply the font scale, and leave room for descenders when `lineHeight` is tight. */
function getBrowserStyle({fontSize = 0, lineHeight = 0}: TextStyle, limit: number, numberOfLines: number): TextStyle | undefined {
  if (phone.scalesText) return undefined
  const scale = limit ? Math.min(phone.fontScale(), limit) : phone.fontScale()
  const missing = numberOfLines === 1 && lineHeight ? Math.max(0, fontSize * 1.3 - lineHeight) * scale : 0
  return {
    fontSize: fontSize * scale,
    ...(lineHeight > 0 && {lineHeight: lineHeight * scale}),
    ...(missing > 0 && {paddingBottom: missing, marginBottom: -missing}),
  }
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
  const flatStyle = StyleSheet.flatten([phoneLayout, textStyles[textStyle] ?? textStyles.body14, style, isBold && {fontFamily: DEFAULT_FONT.FONT_700}]) ?? {}
  const isFontReady = useFont(flatStyle.fontFamily)

  let content = children || text
  if (decodeXmlEntities && content) {
    if (typeof content !== 'string') {
      throw new Error(`Text component can only decode XML entities with pure string children, invalid child type ${typeof content}`)
    }
    content = decode(content)
  }

  // Text with `onPress` is a link, so the keyboard must reach it.
  const link = rest.onPress && {accessibilityRole: AccessibilityRole.LINK, focusable: true}

  if (!isFontReady) return null
  const TextView = rest.adjustsFontSizeToFit && !phone.scalesText ? ShrinkingText : PlatformText
  return (
    <TextView
      {...link}
      {...rest}
      style={[flatStyle, getBrowserStyle(flatStyle, maxFontSizeMultiplier, numberOfLines)]}
      maxFontSizeMultiplier={maxFontSizeMultiplier}
      numberOfLines={numberOfLines}
    >
      {content}
    </TextView>
  )
}
