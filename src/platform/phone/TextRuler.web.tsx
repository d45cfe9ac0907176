/** In browsers `measureText` needs no component. */
export const TextRuler = () => null
