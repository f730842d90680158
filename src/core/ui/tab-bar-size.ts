/** The height of the row of entries, without the inset below it. */
export const CAREGIVER_TAB_BAR_HEIGHT = 56

/** What scrolled content leaves free at its end, so that its last line is in a thumb's reach. */
export const CAREGIVER_CONTENT_BOTTOM_PADDING = CAREGIVER_TAB_BAR_HEIGHT + 24
