/** A stored number as a field holds it; none leaves the field empty. */
export const textOf = (value: number | null | undefined) => String(value ?? '')

/** A fraction of 1 in percent: 0.07 is 7, not 7.000000000000001. */
export const percentOf = (fraction: number) => Math.round(fraction * 1e6) / 1e4
