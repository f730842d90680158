import { ListFrame, type ListFrameProps } from './list-frame'
import { type Keyed, PlainTable, type PlainTableProps } from './plain-table'

type Props<Row> = Omit<PlainTableProps<Row>, 'rows'> & ListFrameProps<Row>

/** The list of `useList` or `useWholeList` as a table in a card of its own. */
export function Table<Row extends Keyed>(props: Props<Row>) {
  return <ListFrame {...props}>{(rows) => <PlainTable {...props} rows={rows} />}</ListFrame>
}
