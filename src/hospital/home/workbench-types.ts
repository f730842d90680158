/** The figures of a hospital's home. One that the account may not see is missing. */
export interface HospitalWorkbench {
  /** Work orders whose visit is today. */
  today?: number
  toDispatch?: number
  /** Completed ones that headquarters has not checked yet. */
  toCheck?: number
  /** What families have paid for visits that are still to come, in yuan. */
  underWay?: number
}
