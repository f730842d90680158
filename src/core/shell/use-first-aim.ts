/** Phones give the second half of a double tap to what the first one met by themselves. */
export function useFirstAim() {}
