/** Phones have every screen with them. */
export const NextScreens = () => null
