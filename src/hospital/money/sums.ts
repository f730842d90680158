import { centsToYuan, yuanToCents } from '@/core/format/format'

/** Adds up one field of some rows, to the cent. What is missing counts as 0. */
export const sumOf = <Name extends string>(rows: { [N in Name]?: number | string }[], name: Name) =>
  centsToYuan(rows.reduce((sum, row) => sum + yuanToCents(row[name]), 0))
