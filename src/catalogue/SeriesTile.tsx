import {memo, useMemo} from 'react'
import {type StyleProp, StyleSheet, TouchableOpacity, useWindowDimensions, View, type ViewStyle} from 'react-native'
import {isAutomation} from '#/core/env'
import {CONFIRMATION_MODAL_KEY} from '#/core/names/modalKeys'
import {decode} from '#/core/text'
import {CLOUDINARY_FEATURED_SERIES_CARD_IMAGE_WIDTH, getSeriesImage, IMAGE_STANDARD_SIZES} from '#/data/content/artwork'
import type {Series} from '#/data/content/records'
import {removeModal, setModal} from '#/data/modal/modal'
import {SCREEN_SHOW} from '#/data/screens'
import {useAppDispatch} from '#/data/store/hooks'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {colors} from '#/design/tokens/colors'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {ConfirmationModal} from './ConfirmationModal'
import {Delete} from './Delete'
import {ImageWithPlaceholder} from './featured/ImageWithPlaceholder'

export const MODE_SHOW = 'show'
export const MODE_EDIT = 'edit'

export const TILE_COLUMNS = 3

/** `FlatList` props for a grid of tiles below a header of this height. */
export function useTileGrid(headerHeight = 0) {
  const height = useWindowDimensions().width / TILE_COLUMNS - 12
  return useMemo(
    () => ({
      tileStyle: {height},
      list: {
        numColumns: TILE_COLUMNS,
        getItemLayout: (_rows: unknown, index: number) => ({length: height, offset: headerHeight + height * index, index}),
      },
    }),
    [height, headerHeight],
  )
}

type SeriesTileProps = {
  series?: Partial<Series> | null
  seriesID?: string
  /** A press opens the show in `show` mode, and asks whether to remove it in `edit` mode. */
  mode?: typeof MODE_SHOW | typeof MODE_EDIT
  /** Called after the user has confirmed. */
  deleteFavorite?: () => void
  /** Index in the grid. */
  itemIndex?: number
  /** Renders an empty tile. */
  placeHolder?: boolean
  style?: StyleProp<ViewStyle>
}

/** A show's artwork in a grid. */
export const SeriesTile = memo(function SeriesTile({placeHolder = false, style, ...tile}: SeriesTileProps) {
  return <View style={[styles.tile, style]}>{!placeHolder && <Artwork {...tile} />}</View>
})

function Artwork({series, seriesID, mode = MODE_SHOW, deleteFavorite = () => undefined, itemIndex}: Omit<SeriesTileProps, 'placeHolder' | 'style'>) {
  const dispatch = useAppDispatch()
  const {navigate} = useBrimolaNavigation()
  const title = decode(series?.title)
  const isEdited = mode === MODE_EDIT
  const label = isEdited ? `Remove ${title} from library` : title

  const confirmRemoval = () => {
    const close = () => dispatch(removeModal(CONFIRMATION_MODAL_KEY))
    const remove = () => {
      close()
      deleteFavorite()
    }
    const render = () => (
      <ConfirmationModal
        text={`Remove "${series?.title ?? ''}" from your subscriptions?`}
        buttonText="Remove"
        textStyle="headingDark28"
        onConfirm={remove}
        onClose={close}
      />
    )
    dispatch(setModal(CONFIRMATION_MODAL_KEY, {render}))
  }
  return (
    <TouchableOpacity
      accessible={!isAutomation}
      accessibilityLabel={label}
      accessibilityRole={AccessibilityRole.BUTTON}
      onPress={() => (isEdited ? confirmRemoval() : navigate(SCREEN_SHOW, {seriesID}))}
      style={styles.press}
      testID={`series-tile-${itemIndex}`}
    >
      <ImageWithPlaceholder
        placeholderText={series?.title}
        textStyle="heading12"
        numberOfLines={2}
        imageSource={getSeriesImage({
          series,
          width: IMAGE_STANDARD_SIZES.SMALL,
          cloudinaryWidth: CLOUDINARY_FEATURED_SERIES_CARD_IMAGE_WIDTH,
        })}
        style={styles.artwork}
        accessible={!isEdited}
        accessibilityLabel={isEdited ? '' : title}
        testID="show-image"
      />
      {isEdited && (
        <View style={styles.cover}>
          <View style={styles.icon} accessible accessibilityLabel={label} testID="Remove Icon">
            <Delete />
          </View>
        </View>
      )}
    </TouchableOpacity>
  )
}

const styles = StyleSheet.create({
  tile: {flex: 1 / 3, padding: 2},
  press: {flex: 1},
  artwork: {width: '100%', height: '100%', paddingHorizontal: 4},
  cover: {...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center', borderRadius: 4, backgroundColor: colors.Black40},
  icon: {width: 32, height: 32},
})
