import {useContext} from 'react'
import {Text as PlatformText, type TextProps as PlatformTextProps, StyleSheet, type TextStyle} from 'react-native'
import {decode} from '#/core/text'
import {phone} from '#/platform/phone/phone'
import {AccessibilityInfoContext} from './accessibility/contexts'
import {AccessibilityRole} from './accessibility/vocabulary'
import {ShrinkingText} from './ShrinkingText'
import {useFace} from './tokens/faces'
import {DEFAULT_FONT, MAX_FONT_SCALE} from './tokens/fonts'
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

// On phones a text never gives way to what stands beside it unless it is told to. A browser's would hide that here.
const asOnPhones: TextStyle | undefined = phone.scalesText ? undefined : {flexShrink: 0, maxWidth: '100%'}

/** What phones do by themselves: a browser neither enlarges text nor leaves room for the letters that reach below a tight single line. */
function forBrowser({fontSize = 0, lineHeight = 0}: TextStyle, limit: number, numberOfLines: number): TextStyle | undefined {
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
  const drawn = StyleSheet.flatten([asOnPhones, textStyles[textStyle] ?? textStyles.body14, style, isBold && {fontFamily: DEFAULT_FONT.FONT_700}]) ?? {}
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
  const TextView = rest.adjustsFontSizeToFit && !phone.scalesText ? ShrinkingText : PlatformText
  return (
    <TextView
      {...link}
      {...rest}
      style={[drawn, forBrowser(drawn, maxFontSizeMultiplier, numberOfLines)]}
      maxFontSizeMultiplier={maxFontSizeMultiplier}
      numberOfLines={numberOfLines}
    >
      {content}
    </TextView>
  )
}
