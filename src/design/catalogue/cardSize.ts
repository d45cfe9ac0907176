/** Side of the artwork of a card in a row. */
export const CARD_DIMENSION = 160
/** Between two cards, and above them. */
export const CARD_MARGIN = 8
