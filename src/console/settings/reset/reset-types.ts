/** The number of rows, by the names of their tables. */
type Counts = Record<string, number | undefined>

export type ResetPreview = {
  physicalDeleted: string[]
  softDeleted: string[]
  /** The tables whose rows stay, and count for nothing. */
  voided: string[]
  preserved: string[]
  before: Counts
}

export type ResetResult = ResetPreview & { after: Counts; preservedSuperAdmin: number }
