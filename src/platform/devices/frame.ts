/** Only a browser can draw a phone around the application. */
export const startInFrame = (start: () => void) => start()
