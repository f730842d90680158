export type Cell = string | number | null | undefined

/** The columns of an export from left to right: the title of each, and its cell in a row. */
export type Columns<Row> = Record<string, (row: Row) => Cell>

/** The table of an export: the titles, and below them the cells of each row. */
export const tableOf = <Row>(columns: Columns<Row>, rows: Row[]): Cell[][] => [
  Object.keys(columns),
  ...rows.map((row) => Object.values(columns).map((cell) => cell(row))),
]
