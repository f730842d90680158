/**
 * Whether a field keeps the focus on Enter, for a correction or the next search. Not where a
 * keyboard on the screen would go on covering the results.
 */
export const staysOnEnter = !matchMedia('(pointer: coarse)').matches
