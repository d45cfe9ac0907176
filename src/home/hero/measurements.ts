import {deviceInfo} from '#/core/deviceInfo'
import {MAX_FONT_SCALE} from '#/design/tokens/fonts'

// In points, based on the window size at app start. `isNew` is a feature flag for the new layout, which may load while Home is visible.

/** Height of the gradient between a card's artwork and the background. */
export const GRADIENT_BAR_HEIGHT = 220

/** A card's height minus its width. In the new layout this is the space for the text, and scales with it. */
export const getSolidColorBarHeight = (isNew: boolean, fontScale: number): number => (isNew ? 85 * Math.min(Math.max(fontScale, 1), MAX_FONT_SCALE) : 66)

/** The width of the phone in portrait. In landscape, a full-width card would be higher than the window. */
export const getRowWidth = (): number => Math.min(deviceInfo.width, deviceInfo.height)

type CardMeasurements = {totalCardWidth: number; innerCardWidth: number; margin: number; endMargin: number}

export function getCardMeasurements(isNew: boolean): CardMeasurements {
  const width = getRowWidth()
  const totalCardWidth = (isNew ? 0.9 : 0.95) * width
  const innerCardWidth = (isNew ? 0.95 : 0.98) * totalCardWidth
  const margin = (totalCardWidth - innerCardWidth) / 2
  return {totalCardWidth, innerCardWidth, margin, endMargin: isNew ? margin : (width - totalCardWidth) / 2 + margin}
}
