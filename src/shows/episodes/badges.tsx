/*
 * Draws the small badges for episodes and lines them up in a row. BadgeRow gathers the user's
 * entitlement, the video setting and the Atmos support of the device, lets shownBadges decide
 * which badges apply, and looks up each drawing by name. The spoken label is built from the same
 * episode, so the row is read as one image.
 */
import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {deviceInfo} from '#/core/deviceInfo'
import type {Episode} from '#/data/content/records'
import {useAppSelector} from '#/data/store/hooks'
import {isVideoEnabled} from '#/data/store/selectors'
import {useIsEntitled} from '#/data/store/useIsEntitled'
import {generateEpisodeCardMetaDataAccessibilitylabel} from '#/design/accessibility/labels'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {AtmosMark} from '#/design/icons/AtmosMark'
import {BadgeBox} from '#/design/icons/BadgeBox'
import {Drawing} from '#/design/icons/Drawing'
import {Lettering} from '#/design/icons/Lettering'
import {ExplicitBadgeMini} from '#/design/icons/player/ExplicitBadgeMini'
import {VideoBadgeMini} from '#/design/icons/player/VideoBadgeMini'
import {ScreenMark} from '#/design/icons/ScreenMark'
import {colors} from '#/design/tokens/colors'
import {Rect, type SvgProps} from '#/platform/svg/svg'
import {type EpisodeBadge, hasAtmosContent, shownBadges} from './shownBadges'

export const AtmosAbbreviated = () => (
  <BadgeBox boxWidth={49} width={50.5} height={18} testID="atmos-abbreviated">
    <AtmosMark word="ATMOS" centerX={24.5} centerY={10} height={8} />
  </BadgeBox>
)

/**
 * The lettering is centred on the box, not on the drawing: 14 is half of the 28 wide rectangle,
 * while the drawing is 29 wide.
 */
const Bonus = () => (
  <Drawing viewBox="0 0 29 11" width={29} height={11} testID="bonus-badge">
    <Rect width={28} height={11} rx={2} fill={colors.Highlight} />
    <Lettering word="BONUS" centerX={14} centerY={5.5} height={6} color={colors.BonusBadgeText} />
  </Drawing>
)

const TrailerBadge = () => (
  <Drawing viewBox="0 0 33 12" width={33} height={12} testID="trailer-badge">
    <Rect width={33} height={11} rx={2} fill={colors.Highlight} />
    <Lettering word="TRAILER" centerX={16.5} centerY={5.5} height={6} color={colors.BonusBadgeText} />
  </Drawing>
)

/**
 * Props are spread last, so a caller can override the size and the test ID.
 */
export const VideoBadge = (props: SvgProps) => (
  <BadgeBox boxWidth={50} width={50} height={18} testID="video-badge" {...props}>
    <ScreenMark centerX={13} />
    <Lettering word="VIDEO" centerX={34} centerY={10} height={7} color={colors.White} />
  </BadgeBox>
)

/**
 * width and height scale the drawing only; the lettering stays at 21.5, the middle of the 43 wide
 * box.
 */
export const ExplicitBadgeFull = ({width = 42, height = 20}: {width?: number; height?: number}) => (
  <BadgeBox boxWidth={43} outline={colors.MediumGrey} width={width} height={height} testID="explicit-badge">
    <Lettering word="EXPLICIT" centerX={21.5} centerY={10} height={7} color={colors.White} />
  </BadgeBox>
)

/**
 * The Record type demands a drawing for every EpisodeBadge, so a new badge name does not compile
 * until it is added here. The elements are created once and shared by all rows, which works
 * because they take nothing from the episode.
 */
const drawings: Record<EpisodeBadge, ReactNode> = {
  explicit: <ExplicitBadgeMini height={18} />,
  video: <VideoBadgeMini />,
  atmos: <AtmosAbbreviated />,
  bonus: <Bonus />,
  trailer: <TrailerBadge />,
}

/** The badges beside the metadata of an episode row. */
export function BadgeRow({episode}: {episode: Partial<Episode>}) {
  const showsVideos = useAppSelector(isVideoEnabled)
  const isPlusUser = useIsEntitled()
  const badges = shownBadges({episode, isVideoEnabled: showsVideos, isPlusUser, isAtmosCompatible: deviceInfo.isAtmosCompatible})
  // Video and explicit are announced if their badges are shown, whereas Atmos is announced
  // according to the content of the episode.
  const label = generateEpisodeCardMetaDataAccessibilitylabel({
    hasAtmosContent: hasAtmosContent(episode),
    hasVideo: badges.includes('video'),
    explicit: badges.includes('explicit'),
  })
  // Badges keep the order in which shownBadges returns them, and each name serves as a key, so it
  // may occur only once. An empty label also drops the image role.
  return (
    <View style={styles.row} accessibilityLabel={label} accessibilityRole={label ? AccessibilityRole.IMAGE : undefined}>
      {badges.map(badge => (
        <View key={badge} style={styles.badge}>
          {drawings[badge]}
        </View>
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center'},
  badge: {marginLeft: 8, bottom: 1},
})
