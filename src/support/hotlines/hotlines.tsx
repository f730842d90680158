import { lazyPart } from '@/core/ui/lazy-part'

/** Shows the hotlines. Several areas do: the card has a script of its own. */
export const SupportPhones = lazyPart(async () => (await import('./hotlines-card')).HotlinesCard)
