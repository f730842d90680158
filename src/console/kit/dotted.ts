/** The parts that are there, with dots between them. */
export const dotted = (...parts: unknown[]) => parts.filter(Boolean).join(' · ')
