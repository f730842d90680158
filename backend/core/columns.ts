export type Cell = string | number | null | undefined

/** Whether a row's number is an amount: the column's title, the row's own or its unit says so. */
export const isInYuan = (row: Cell[], title: Cell) =>
  [title, row[0]].some((text) => /元）$/.test(`${text}`)) ||
  (row.includes('元') && !/%/.test(`${title}`))

/**
 * The columns of an export from left to right: the title of each, and its cell in a row. Tables with totals
 * add up every number, so what has no sum, such as an age, is a text.
 */
export type Columns<Row> = Record<string, (row: Row) => Cell>

/** The table of an export: the titles, and below them the cells of each row. */
export const tableOf = <Row>(columns: Columns<Row>, rows: Row[]): Cell[][] => [
  Object.keys(columns),
  ...rows.map((row) => Object.values(columns).map((cell) => cell(row))),
]
