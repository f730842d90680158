import { lazyPart } from '@/core/ui/lazy-part'

/**
 * Takes handwriting, with a script of its own. Screens of two scripts show it: imported directly,
 * it would be part of every first load.
 */
export const SignaturePad = lazyPart(async () => (await import('./signature-pad')).SignaturePad)
