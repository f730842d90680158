/** What scrolled content leaves free at its end, so that nothing hides behind the tab bar. */
export const CAREGIVER_CONTENT_BOTTOM_PADDING = 80
