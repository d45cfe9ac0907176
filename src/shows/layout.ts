import {deviceInfo} from '#/core/deviceInfo'
import type {TextStyleName} from '#/design/tokens/textStyles'

// In points. A long list never measures its rows: their slots follow from the number of title lines and the font scale.

/** What grows with the font scale in a row whose title takes one or two lines. */
export const EPISODE_CARD_VARIABLE_HEIGHT = 104
/** The same with a title of three lines. */
export const EPISODE_CARD_VARIABLE_HEIGHT_LARGE = 132
export const EPISODE_CARD_FIXED_HEIGHT = 88

export const LIST_MARGIN_HORIZONTAL = 15
export const CONTAINER_PADDING_HORIZONTAL = 6
export const IMAGE_WIDTH = 48
export const IMAGE_MARGIN_RIGHT = 8

export const TITLE_FONT_STYLE: TextStyleName = 'card16'
export const DESCRIPTION_FONT_STYLE: TextStyleName = 'body14'
export const DESCRIPTION_NUMBER_OF_LINES = 2

/** Where the scrolling page begins below the top of the screen: over it lies the header bar. */
export const SCROLL_VIEW_TOP_OFFSET = 70
/** Of what lies over the show's artwork. */
export const ZINDEX_OVERRIDE = 12

export const getRowContentWidth = () => deviceInfo.width - 2 * (LIST_MARGIN_HORIZONTAL + CONTAINER_PADDING_HORIZONTAL)
export const getTitleWidth = () => getRowContentWidth() - IMAGE_WIDTH - IMAGE_MARGIN_RIGHT
