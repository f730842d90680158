import { entryIn } from '../format/safe'

/**
 * Questions to a table that says of each status what it is. The table has to be complete, so `tsc`
 * names it when a status is added. A code that only a newer backend knows answers each question with
 * no.
 */
export function askAbout<Status extends string, Meaning>(table: Record<Status, Meaning>) {
  const statuses = Object.keys(table) as Status[]
  return {
    question: (holds: (meaning: Meaning) => boolean) => {
      const is = ({ status }: { status?: Status | null }) => {
        const meaning = entryIn<Meaning>(table, status)
        return meaning !== undefined && holds(meaning)
      }
      return is
    },
    /** The statuses of which something holds, for what has to be listed: filters and queries. */
    statusesThat: (is: (order: { status: Status }) => boolean) =>
      statuses.filter((status) => is({ status })),
  }
}
