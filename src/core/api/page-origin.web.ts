export const PAGE_ORIGIN = window.location.origin
