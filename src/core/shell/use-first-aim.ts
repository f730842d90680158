/** Phones mark no text on a double tap, and `Press` drops the press itself. */
export function useFirstAim() {}
