/** Only a browser can draw a phone. */
export const framed = () => false
