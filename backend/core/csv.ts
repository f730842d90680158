import Papa from 'papaparse'
import { Answer } from './answer'

/**
 * Rows as a CSV file. No cell may run as a formula, for people choose their names. The mark in
 * front tells the encoding.
 */
export const csvAnswer = (rows: unknown[][]) =>
  new Answer(200, `\uFEFF${Papa.unparse(rows, { escapeFormulae: /^[=+\-@\t\r]/ })}`, {
    'content-type': 'text/csv; charset=utf-8',
    'cache-control': 'no-store',
  })
