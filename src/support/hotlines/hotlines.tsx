import { lazyPart } from '@/core/ui/lazy-part'

/** The card of hotlines. Several areas show it: it has a script of its own. */
export const SupportPhones = lazyPart(async () => (await import('./hotlines-card')).HotlinesCard)
