import {stickerArtwork} from '../stickers'
import type {YearInReviewStats} from '../yearInReview'

/** Addresses of the artwork of the shows most listened to, on the page and on the sticker. */
export type ShowArtwork = ReturnType<typeof findShowArtwork>

export function findShowArtwork({mostListenedShowKeyartUrl}: YearInReviewStats) {
  const [showOneImageUrl, showTwoImageUrl, showThreeImageUrl, showFourImageUrl] = [0, 1, 2, 3].map(place => stickerArtwork(mostListenedShowKeyartUrl?.[place]))
  return {showOneImageUrl, showTwoImageUrl, showThreeImageUrl, showFourImageUrl}
}
