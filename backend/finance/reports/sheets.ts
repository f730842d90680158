import { type Columns, tableOf } from '../../core/columns'
import { cents, yuan } from '../../core/money'
import type { Cities } from '../../core/scope'
import type { Db } from '../../core/store'

export const FINANCE = '/api/v1/admin/finance'

export interface Reporting {
  db: Db
  now: number
  cities: Cities
  query: URLSearchParams
}

/** The table with a last row that adds up each column of numbers, to the cent. */
export function tableWithTotals<Row>(columns: Columns<Row>, all: Row[]) {
  const [head = [], ...rows] = tableOf(columns, all)
  const totalAt = (at: number) => {
    const numbers = rows.map((row) => row[at]).filter((cell) => typeof cell === 'number')
    return numbers.length > 0 ? yuan(numbers.reduce((sum, one) => sum + cents(one), 0)) : null
  }
  return [head, ...rows, head.map((_, at) => (at === 0 ? '合计' : totalAt(at)))]
}
