import {stickerArtwork} from '../stickers'
import type {YearInReviewStats} from '../yearInReview'

/** Artwork URLs of the top shows, for the page and the sticker. */
export type ShowArtwork = ReturnType<typeof findShowArtwork>

export function findShowArtwork({mostListenedShowKeyartUrl}: YearInReviewStats) {
  const [showOneImageUrl, showTwoImageUrl, showThreeImageUrl, showFourImageUrl] = [0, 1, 2, 3].map(rank => stickerArtwork(mostListenedShowKeyartUrl?.[rank]))
  return {showOneImageUrl, showTwoImageUrl, showThreeImageUrl, showFourImageUrl}
}
