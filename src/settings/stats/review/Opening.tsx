/*
 * Draws the top of the year in review: the header with the back button and logo, the welcome with
 * the year, and the artwork of the two most popular shows. The artwork URLs arrive from the
 * parent, while the year and the fallback pictures are read from the configuration. Each component
 * can be rendered without the others, as they share nothing but the styles.
 */
import {StyleSheet, View} from 'react-native'
import podcastPlayback from '#/assets/images/listeningStats/PodcastPlayback.png'
import {useIsEntitled} from '#/data/store/useIsEntitled'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {BrimolaLogo} from '#/design/logos/BrimolaLogo'
import {BrimolaPlusLogo} from '#/design/logos/BrimolaPlusLogo'
import {Image} from '#/design/primitives/Image'
import {colors} from '#/design/tokens/colors'
import {backButton, HeaderIcons} from '#/design/widgets/HeaderIcons'
import {StatText} from '../StatText'
import {useNewStatsConfig} from '../useStatsConfig'
import {Artwork} from './Artwork'
import type {ShowArtwork} from './showArtwork'

export function Header({onBack}: {onBack: () => void}) {
  // The capital letter matters: JSX treats a lower-case name as a built-in element and not as a
  // variable that holds a component.
  const Logo = useIsEntitled() ? BrimolaPlusLogo : BrimolaLogo
  return (
    <HeaderIcons
      leftIcons={[backButton(onBack, 'go-back-button')]}
      rightIcons={[{renderedIcon: <Logo color={colors.White} />}]}
      containerStyle={styles.header}
      rightIconContainerStyle={styles.logo}
    />
  )
}

/**
 * The outer view is one accessible element with the role of a heading, so a screen reader
 * announces both texts together instead of stopping at each.
 */
export function Welcome() {
  // The year has no built-in default, so it is undefined until the configuration sets it. The
  // heading then reads just "YOUR", not "YOUR undefined".
  const {year} = useNewStatsConfig()
  return (
    <View style={styles.welcome} accessible accessibilityRole={AccessibilityRole.HEADER}>
      <StatText text="WELCOME TO" textStyle="listeningStatsObsidian" numberOfLines={2} style={styles.welcomeTo} />
      <StatText text={`YOUR ${year ?? ''}`} textStyle="listeningStatsLargeText" fitLines={1} style={styles.year} />
    </View>
  )
}

/** The two most popular shows, beside the heading. */
export function Highlights({artwork}: {artwork: ShowArtwork}) {
  // Each card tries the show's own artwork, then the fallback for its place, then the general one.
  // A user with a single top show sees its artwork on the first card and the second place's
  // fallback on the other.
  const {highlights_first_fallback_image, highlights_second_fallback_image, fallback_image} = useNewStatsConfig()
  return (
    <View>
      <View style={styles.playback}>
        <Image local source={podcastPlayback} resizeMode="contain" style={styles.heading} />
        <Artwork urls={[artwork.showOneImageUrl, highlights_first_fallback_image, fallback_image]} size="36%" rotation={20} style={styles.card} />
      </View>
      <View style={styles.ears}>
        <View style={styles.words}>
          <StatText text="This year, you were all ears! Here are" textStyle="listeningStatsTimes" fitLines={1} />
          <StatText text="your most popular podcast highlights." textStyle="listeningStatsTimes" fitLines={1} />
        </View>
        <Artwork urls={[artwork.showTwoImageUrl, highlights_second_fallback_image, fallback_image]} size="36%" rotation={-12} style={styles.second} />
      </View>
    </View>
  )
}

/**
 * The second card belongs to the row with the words but is lifted out of it to stand below and
 * beside the first. The upper row is 220 high and the margin is 16, so a top of -140 puts the card
 * 220 + 16 - 140 = 96 below the start of the upper row. At its largest size of 140 it ends at 236,
 * just where its own row begins, before rotation. A change to one of these heights moves the card
 * against the first one.
 */
const styles = StyleSheet.create({
  header: {alignItems: 'center', paddingBottom: 12, borderBottomWidth: 1, borderBottomColor: colors.White},
  logo: {flex: 1, marginRight: 20},
  welcome: {flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', paddingHorizontal: 20, paddingTop: 16},
  welcomeTo: {width: 104, lineHeight: 40},
  year: {width: '60%', textAlign: 'right'},
  playback: {flexDirection: 'row', alignItems: 'flex-start', justifyContent: 'space-between', height: 220, paddingLeft: 20, paddingRight: 32},
  heading: {width: '55%', height: '100%'},
  ears: {paddingLeft: 20, marginTop: 16, height: 60},
  words: {width: 240},
  // Reached on most phones.
  card: {maxWidth: 140},
  second: {position: 'absolute', maxWidth: 140, top: -140, right: 0},
})
