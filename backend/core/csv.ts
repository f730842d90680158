import Papa from 'papaparse'
import { Answer } from './answer'

/** What a spreadsheet would run. A loss is none, and has to stay a number that can be summed. */
const FORMULA = /^(?!-\d+(\.\d+)?$)[=+\-@\t\r]/

/**
 * Rows as a CSV file. No cell may run as a formula, for people choose their names. The mark in
 * front tells the encoding.
 */
export const csvAnswer = (rows: unknown[][]) =>
  new Answer(200, `\uFEFF${Papa.unparse(rows, { escapeFormulae: FORMULA })}`, {
    'content-type': 'text/csv; charset=utf-8',
    'cache-control': 'no-store',
  })
