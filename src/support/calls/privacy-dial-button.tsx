import { sidePart } from '@/core/ui/lazy-part'

/** Calls the other party of an order through a middle number: neither sees the other's own. */
export const PrivacyDialButton = sidePart(async () => (await import('./call-widgets')).DialControl)
