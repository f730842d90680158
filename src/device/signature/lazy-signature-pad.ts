import { lazyPart } from '@/core/ui/lazy-part'

/** Screens of two scripts show it: imported directly, it would be part of every first load. */
export const SignaturePad = lazyPart(async () => (await import('./signature-pad')).SignaturePad)
