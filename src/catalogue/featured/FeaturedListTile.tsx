import {StyleSheet, TouchableOpacity, View} from 'react-native'
import {isAutomation} from '#/core/env'
import {decode} from '#/core/text'
import type {Series} from '#/data/content/records'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {PromoBadge} from '#/design/episode/PromoBadge'
import {Image, type ImageSource} from '#/design/primitives/Image'
import {Text} from '#/design/Text'

type FeaturedListTileProps = {
  title: string
  countDisplay: string
  /** For the Plus badge. */
  series?: Series
  onPress: () => void
  imageSource: ImageSource
}

export const FeaturedListTile = ({title, countDisplay, series, onPress, imageSource}: FeaturedListTileProps) => (
  <TouchableOpacity
    accessible={!isAutomation}
    accessibilityLabel={`Play ${decode(title)}`}
    accessibilityRole={AccessibilityRole.BUTTON}
    onPress={onPress}
    style={lineStyles.line}
  >
    <Image source={imageSource} style={lineStyles.artwork} />
    <View style={lineStyles.texts}>
      <Text textStyle="tab16" numberOfLines={2} decodeXmlEntities>
        {title}
      </Text>
      <View style={lineStyles.facts}>
        <PromoBadge series={series} shortBadge />
        <Text textStyle="bodyMuted12" maxFontSizeMultiplier={1.25} testID="featured-list-tile-episodes">
          {countDisplay}
        </Text>
      </View>
    </View>
  </TouchableOpacity>
)

/** Shared by all rows of a vertical list. They grow only with large text. */
export const lineStyles = StyleSheet.create({
  line: {flexDirection: 'row', alignItems: 'center', width: '100%', minHeight: 88, paddingHorizontal: 12, paddingVertical: 6},
  artwork: {width: 64, height: 64, borderRadius: 4},
  texts: {flex: 1, marginLeft: 10},
  facts: {flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center'},
})
