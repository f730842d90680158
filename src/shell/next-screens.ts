/** Does nothing: phones have every screen with them. */
export const NextScreens = () => null
