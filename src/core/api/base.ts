import { PAGE_ORIGIN } from './page-origin'

/**
 * The platform backend's origin. Browser builds without the setting use the page's own: one host
 * serves the pages and /api/v1.
 */
export const BASE = process.env.EXPO_PUBLIC_API_BASE?.replace(/\/+$/, '') || PAGE_ORIGIN
