/** The business blocks of the catalogue that have rules of their own. */
export const MEDICAL_BLOCK = 2
export const ADAPTATION_BLOCK = 4
export const CONSULT_BLOCK = 6
export const ACTIVITY_BLOCK = 7
export const HOUSEKEEPING_BLOCK = 8
export const COOKING_BLOCK = 9
