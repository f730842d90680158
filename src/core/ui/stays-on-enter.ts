/** Phones put their keyboard away on return, so that what was asked for can be seen. */
export const staysOnEnter = false
