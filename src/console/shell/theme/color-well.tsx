export type ColorWellProps = { label: string; value: string; onChange: (color: string) => void }

/** Only browsers have one. */
export const ColorWell = (_: ColorWellProps) => null
