/*
 * Draws a titled panel that slides up from the bottom with a list of options, one of which may be
 * marked as selected. The panel's height is calculated from fixed row and title sizes rather than
 * measured, and useSheet turns it into the sliding offset. Picking an option, pressing the
 * backdrop and pressing the close button all end in the same close function. The caller owns the
 * selected value; the sheet only reports a choice.
 */
import type {ReactNode} from 'react'
import {Animated, FlatList, Pressable, StyleSheet, TouchableOpacity, View, type ViewStyle} from 'react-native'
import {useFocusWhenShown} from '#/design/accessibility/useFocusWhenShown'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Checkmark} from '#/design/icons/app/Checkmark'
import {Close} from '#/design/icons/app/Close'
import {TouchableIcon} from '#/design/primitives/TouchableIcon'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {useBottomInset} from '#/design/useBottomInset'
import {useSheet} from '#/design/useSheet'

/**
 * The id serves as list key and test ID. If it is empty the value becomes the key, so values must
 * then be unique.
 */
type SheetOption = {label: string; value: number | string; id: string}

type HalfSheetProps<Option extends SheetOption> = {
  data?: Option[]
  onOptionSelected?: (option: Option) => void
  /**
   * Compared strictly with each option's value, so a number 1 does not match the string "1".
   */
  selectedValue?: Option['value']
  titleText: string
  renderContentHeader?: () => ReactNode
  /**
   * Must equal the height that renderContentHeader really takes, as nothing measures it. It is
   * counted even if no header is rendered.
   */
  contentHeaderHeight?: number
  idPrefix?: string
}

/** Style for the modal entry: the sheet dims the screen itself, and the player can be pressed while the sheet slides out. */
export const overPlayer: ViewStyle = StyleSheet.create({layer: {backgroundColor: 'transparent', pointerEvents: 'box-none'}}).layer

/**
 * Title and row styles use these same constants, which keeps the calculated height equal to the
 * drawn one. The footer is padding at the end of the list.
 */
const TITLE_HEIGHT = 76
const ROW_HEIGHT = 48
const FOOTER_HEIGHT = 24

/** A bottom sheet to pick one option from a short list. */
export function HalfSheet<Option extends SheetOption>({
  data = [],
  onOptionSelected,
  selectedValue,
  titleText,
  renderContentHeader,
  contentHeaderHeight = 0,
  idPrefix = '',
}: HalfSheetProps<Option>) {
  const panel = useFocusWhenShown()
  const bottom = useBottomInset()
  // Three options without a header and a bottom inset of 34 give 76 + 0 + 144 + 24 + 34 = 278. The
  // panel is also limited to the full height of its layer; with more options than fit, the list
  // shrinks and scrolls.
  const height = TITLE_HEIGHT + contentHeaderHeight + ROW_HEIGHT * data.length + FOOTER_HEIGHT + bottom
  const {offset, isClosing, close} = useSheet(height)

  // As soon as closing begins the layer stops taking presses and the backdrop loses its dimming,
  // while the panel is still sliding out. A second tap on a row therefore cannot choose again. The
  // backdrop is hidden from screen readers, which have the close button instead.
  return (
    <View style={[styles.layer, isClosing && styles.leaving]}>
      <Pressable style={[StyleSheet.absoluteFill, !isClosing && styles.dimmed]} onPress={close} aria-hidden tabIndex={-1} testID="half-sheet-backdrop" />
      <Animated.View style={[styles.panel, {maxHeight: '100%', transform: [{translateY: offset}]}]}>
        <View ref={panel} role="dialog" aria-modal aria-label={titleText} tabIndex={-1} style={styles.dialog}>
          <View style={styles.title}>
            <Text textStyle="heading20" style={styles.titleText} accessibilityRole={AccessibilityRole.HEADER} numberOfLines={1} adjustsFontSizeToFit>
              {titleText}
            </Text>
            <TouchableIcon
              IconComponent={Close}
              iconColor={colors.White}
              containerStyle={styles.close}
              onPress={close}
              accessible
              accessibilityLabel="Close"
              testID="half-sheet-close-button"
            />
          </View>
          {renderContentHeader?.()}
          <FlatList
            data={data}
            keyExtractor={({id, value}) => id || String(value)}
            showsVerticalScrollIndicator={false}
            style={styles.list}
            contentContainerStyle={{paddingBottom: FOOTER_HEIGHT + bottom}}
            renderItem={({item}) => {
              // The choice is reported before the sheet closes, and picking the option that is
              // already selected reports it again.
              const select = () => {
                onOptionSelected?.(item)
                close()
              }
              return <OptionRow label={item.label} isSelected={item.value === selectedValue} onPress={select} testID={`${idPrefix}${item.id}`} />
            }}
          />
        </View>
      </Animated.View>
    </View>
  )
}

type OptionRowProps = {label: string; isSelected: boolean; onPress: () => void; testID: string}

/**
 * The checkmark is always rendered and only made transparent when unselected, so that it keeps its
 * width and the labels of all rows line up.
 */
const OptionRow = ({label, isSelected, onPress, testID}: OptionRowProps) => (
  <TouchableOpacity
    style={[styles.row, isSelected && styles.selectedRow]}
    onPress={onPress}
    accessibilityRole={AccessibilityRole.RADIO}
    aria-checked={isSelected}
    testID={testID}
  >
    <View style={!isSelected && styles.unseen} testID={`${testID}-checkmark-${isSelected ? 'selected' : 'none'}`}>
      <Checkmark width={20} height={20} />
    </View>
    <Text textStyle="body14" style={styles.label} numberOfLines={1} adjustsFontSizeToFit maxFontSizeMultiplier={1.35} testID={`${testID}-label`}>
      {label}
    </Text>
  </TouchableOpacity>
)

/**
 * The dialog and the list may both shrink, which passes the panel's height limit down to the list;
 * without that, long lists would overflow instead of scrolling. With flexGrow 0 a short list takes
 * no more than its content.
 */
const styles = StyleSheet.create({
  layer: {flex: 1, justifyContent: 'flex-end'},
  leaving: {pointerEvents: 'none'},
  dimmed: {backgroundColor: colors.Black50},
  panel: {width: '100%', backgroundColor: colors.PrimaryBackground, borderTopLeftRadius: 12, borderTopRightRadius: 12},
  dialog: {flexShrink: 1, outlineStyle: 'solid', outlineWidth: 0},
  title: {
    height: TITLE_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: 22,
    paddingRight: 10,
    backgroundColor: colors.SecondaryBackground,
    borderTopLeftRadius: 12,
    borderTopRightRadius: 12,
  },
  titleText: {flex: 1, color: colors.OffWhite},
  close: {width: 44, height: 44, padding: 10},
  list: {flexShrink: 1, flexGrow: 0},
  row: {height: ROW_HEIGHT, flexDirection: 'row', alignItems: 'center', paddingLeft: 22, paddingRight: 10, backgroundColor: colors.PrimaryBackground},
  selectedRow: {backgroundColor: colors.SecondaryBackground},
  unseen: {opacity: 0},
  label: {flex: 1, marginLeft: 12, color: colors.White},
})
