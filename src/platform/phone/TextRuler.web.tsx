/** A browser measures by itself. */
export const TextRuler = () => null
