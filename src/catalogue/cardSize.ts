/** Width and height of a card's artwork. */
export const CARD_DIMENSION = 160
/** Space between cards and above them. */
export const CARD_MARGIN = 8
/** Space above the cards of a ranked row, where the numbers overlap their top edge. */
export const RANK_MARGIN = 14
