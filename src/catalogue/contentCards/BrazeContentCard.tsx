import {type ComponentType, useState} from 'react'
import {StyleSheet, TouchableOpacity, View} from 'react-native'
import {openUrl} from '#/core/openUrl'
import {decode} from '#/core/text'
import {type CardLayout, TYPE} from '#/data/store/slices/brazeContentCards'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Close} from '#/design/icons/app/Close'
import {colors} from '#/design/tokens/colors'
import {marketing} from '#/platform/marketing/marketing'
import {BrazeContentCardBanner} from './BrazeContentCardBanner'
import {BrazeContentCardCaptioned} from './BrazeContentCardCaptioned'
import {BrazeContentCardClassic} from './BrazeContentCardClassic'
import type {CardViewProps} from './cardView'
import {useImpression} from './useImpression'

/** Horizontal padding of a card. */
export const CARD_INSET = 20

const VIEWS: Record<string, ComponentType<CardViewProps>> = {
  [TYPE.CLASSIC]: BrazeContentCardClassic,
  [TYPE.IMAGE_ONLY]: BrazeContentCardBanner,
  [TYPE.CAPTIONED]: BrazeContentCardCaptioned,
} satisfies Record<CardLayout, unknown>

/** A promotional card. Reports impressions, clicks and dismissals to the marketing service. */
export function BrazeContentCard({card, width}: CardViewProps) {
  const {id, type, url, openURLInWebView = false, extras} = card
  const [title, description] = [decode(card.title), decode(card.cardDescription)]
  const [isDismissed, setIsDismissed] = useState(false)
  const Content = VIEWS[type]

  const content = useImpression(card)

  const open = () => {
    marketing.logContentCardClicked(id)
    openUrl(url, openURLInWebView)
  }
  // The card is removed with the next refresh, which may take a while on a bad network. Until then it is greyed out.
  const dismiss = () => {
    setIsDismissed(true)
    marketing.logContentCardDismissed(id)
    marketing.requestContentCardsRefresh()
  }

  return (
    <View style={isDismissed && styles.dismissed}>
      <TouchableOpacity
        onPress={open}
        disabled={!url || isDismissed}
        activeOpacity={0.5}
        style={styles.card}
        accessibilityRole={url ? AccessibilityRole.LINK : undefined}
        accessibilityLabel={[title, description].filter(Boolean).join(', ')}
      >
        <View ref={content}>{Content && <Content card={card} width={width} />}</View>
      </TouchableOpacity>
      {extras.dismissible && (
        <TouchableOpacity
          onPress={dismiss}
          disabled={isDismissed}
          hitSlop={10}
          style={styles.close}
          accessibilityRole={AccessibilityRole.BUTTON}
          accessibilityLabel={`Dismiss ${title}`}
        >
          <Close color={colors.OffWhite} />
        </TouchableOpacity>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  card: {paddingHorizontal: CARD_INSET},
  dismissed: {opacity: 0.5},
  close: {position: 'absolute', top: 10, right: CARD_INSET + 10, width: 20, height: 20, backgroundColor: 'rgba(0, 0, 0, 0.25)'},
})
