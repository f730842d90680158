export type ColorWellProps = { label: string; value: string; onChange: (color: string) => void }

/** A colour well, which only browsers have. */
export const ColorWell = (_: ColorWellProps) => null
