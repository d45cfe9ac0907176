import {deviceInfo} from '#/core/deviceInfo'
import type {TextStyleName} from '#/design/tokens/textStyles'

// Row heights are calculated from the number of title lines and the font scale, so that long lists need not measure their rows.

/** The part of a row's height that scales with the text size, for titles of one or two lines. */
export const EPISODE_ROW_VARIABLE_HEIGHT = 104
/** The same for titles of three lines. */
export const EPISODE_ROW_VARIABLE_HEIGHT_LARGE = 132
export const EPISODE_ROW_FIXED_HEIGHT = 88

export const LIST_MARGIN_HORIZONTAL = 15
export const CONTAINER_PADDING_HORIZONTAL = 6
export const IMAGE_WIDTH = 48
export const IMAGE_MARGIN_RIGHT = 8

export const TITLE_FONT_STYLE: TextStyleName = 'card16'
export const DESCRIPTION_FONT_STYLE: TextStyleName = 'body14'
export const DESCRIPTION_NUMBER_OF_LINES = 2

/** Distance between the top of the screen and the scrolling page, for the header bar. */
export const SCROLL_VIEW_TOP_OFFSET = 70
/** For content above the show's artwork. */
export const ZINDEX_OVERRIDE = 12

export const getRowContentWidth = () => deviceInfo.width - 2 * (LIST_MARGIN_HORIZONTAL + CONTAINER_PADDING_HORIZONTAL)
export const getTitleWidth = () => getRowContentWidth() - IMAGE_WIDTH - IMAGE_MARGIN_RIGHT
