/** Side of the artwork of a card in a row. */
export const CARD_DIMENSION = 160
/** Between two cards, and above them. */
export const CARD_MARGIN = 8
/** Above the cards of a ranked row: their ranks reach beyond them. */
export const RANK_MARGIN = 14
