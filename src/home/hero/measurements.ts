import {deviceInfo} from '#/core/deviceInfo'
import {MAX_FONT_SCALE} from '#/design/tokens/fonts'

// Points, from the size of the window at start. The marketing flag chooses between two layouts, and may arrive while Home is on show.

/** The gradient that joins a card's lower part to the page. */
export const GRADIENT_BAR_HEIGHT = 220

/** What a card is higher than wide. In the newer layout this is the room for its text, and grows with it. */
export const getSolidColorBarHeight = (isNew: boolean, fontScale: number): number => (isNew ? 85 * Math.min(Math.max(fontScale, 1), MAX_FONT_SCALE) : 66)

/** The row is as wide as the phone is upright: lying down, a card would be higher than the window. */
export const getRowWidth = (): number => Math.min(deviceInfo.width, deviceInfo.height)

type CardMeasurements = {totalCardWidth: number; innerCardWidth: number; margin: number; endMargin: number}

export function getCardMeasurements(isNew: boolean): CardMeasurements {
  const width = getRowWidth()
  const totalCardWidth = (isNew ? 0.9 : 0.95) * width
  const innerCardWidth = (isNew ? 0.95 : 0.98) * totalCardWidth
  const margin = (totalCardWidth - innerCardWidth) / 2
  return {totalCardWidth, innerCardWidth, margin, endMargin: isNew ? margin : (width - totalCardWidth) / 2 + margin}
}
