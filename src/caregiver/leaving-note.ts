/**
 * Comes with the script of her day, which knows her recordings: loaded by a side screen as well, they
 * would travel to every family at its first visit.
 */
export const leavingNote = async (caregiverId: string) =>
  (await import('./road-screens')).leavingNote(caregiverId)
