/*
 * Renders what follows the last row of a list: a spinner while loading, and up to two buttons.
 * Each button appears only if its callback is passed, so the parent controls the footer entirely
 * through props and the footer keeps no state.
 */
import {StyleSheet, TouchableOpacity, View} from 'react-native'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Drawing} from '#/design/icons/Drawing'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {Path, Rect} from '#/platform/svg/svg'
import {LateSpinner} from '../LateSpinner'

type ListFooterProps = {
  isLoading: boolean
  onLoadMore?: () => void
  /**
   * Called with true when the button is pressed. The footer never calls it with false, so closing
   * is left to the owner of the picker.
   */
  onMoreSeasons?: (open: boolean) => void
}

/** Spinner and buttons below the last row of a list. */
export const ListFooter = ({isLoading, onLoadMore, onMoreSeasons}: ListFooterProps) => (
  <View style={styles.footer}>
    {isLoading && <LateSpinner />}
    {onLoadMore && <LoadMoreButton onPress={onLoadMore} />}
    {onMoreSeasons && <MoreSeasonsButton setShowPicker={onMoreSeasons} />}
  </View>
)

const LoadMoreButton = ({onPress}: {onPress: () => void}) => (
  <TouchableOpacity onPress={onPress} style={styles.loadMore} hitSlop={SLOP} accessibilityRole={AccessibilityRole.BUTTON}>
    <Text textStyle="buttonLargeWhite" style={styles.upperCase}>
      Load More
    </Text>
  </TouchableOpacity>
)

const MoreSeasonsButton = ({setShowPicker}: {setShowPicker: (open: boolean) => void}) => (
  <TouchableOpacity onPress={() => setShowPicker(true)} style={styles.moreSeasons} hitSlop={SLOP} accessibilityRole={AccessibilityRole.BUTTON}>
    <View style={styles.icon}>
      <MoreSeasons color={colors.LightBlue} />
    </View>
    <Text textStyle="bodyMuted12" style={styles.moreSeasonsText}>
      More Seasons
    </Text>
  </TouchableOpacity>
)

/**
 * Two full-width lines at the bottom and two half-width lines at the upper right leave the upper
 * left corner free for a plus sign centred on (5.6, 8.6). The plus consists of open lines without
 * an area to fill, so it needs the colour as a stroke.
 */
const MoreSeasons = ({color = colors.White}: {color?: string}) => (
  <Drawing fill={color}>
    <Rect x={2} y={18} width={20} height={1} rx={0.5} />
    <Rect x={2} y={14} width={20} height={1} rx={0.5} />
    <Rect x={12} y={10} width={10} height={1} rx={0.5} />
    <Rect x={12} y={6} width={10} height={1} rx={0.5} />
    <Path d="M5.6 5.5v6.2M2.5 8.6h6.2" stroke={color} strokeLinecap="round" />
  </Drawing>
)

/**
 * Enlarges the touch area of both buttons without moving their neighbours. It may stand below the
 * components because they read it only when they render.
 */
const SLOP = {top: 6, bottom: 6, left: 20, right: 20}

const styles = StyleSheet.create({
  footer: {marginBottom: 20},
  loadMore: {alignSelf: 'center', paddingTop: 6, paddingBottom: 20},
  upperCase: {textTransform: 'uppercase'},
  moreSeasons: {flexDirection: 'row', alignItems: 'center', justifyContent: 'center', paddingTop: 6},
  icon: {width: 24, height: 24},
  moreSeasonsText: {color: colors.LightBlue, margin: 4},
})
