/** Phones lead past the menu by themselves. */
export const SkipLink = () => null
