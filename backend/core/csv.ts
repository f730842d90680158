import Papa from 'papaparse'
import { Answer } from './answer'

/** People choose their names: no cell may run as a formula. The mark in front tells the encoding. */
export const csvAnswer = (rows: unknown[][]) =>
  new Answer(200, `\uFEFF${Papa.unparse(rows, { escapeFormulae: /^[=+\-@\t\r]/ })}`, {
    'content-type': 'text/csv; charset=utf-8',
    'cache-control': 'no-store',
  })
