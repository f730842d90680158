/** Browsers draw on a canvas of their own page. */
export const DrawingPage = () => null
