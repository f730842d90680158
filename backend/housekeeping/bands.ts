/** A housekeeper comes within one of these, not at an hour. */
export const BANDS = ['09:00-12:00', '12:00-15:00', '15:00-18:00', '18:00-21:00']
