/** Only browsers have a devices panel. */
export const startInFrame = (start: () => void) => start()
