/** Shows nothing: browsers draw on a canvas of their own page. */
export const DrawingPage = () => null
