/**
 * Comes with the script of her day, which knows her recordings: loaded by a side screen as well, they
 * would travel to every family at its first visit. When it does not come, she can log out all the
 * same: what this phone has recorded stays on it.
 */
export async function leavingNote(caregiverId: string) {
  try {
    const day = await import('./road-screens')
    return await day.leavingNote(caregiverId)
  } catch (error) {
    console.warn('Nobody knows what is recorded here:', error)
    return ''
  }
}
