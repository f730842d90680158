/** What was refused of a batch, and why. */
export type Failure = { what: string; why?: string }

/** A batch's count, and below it a line for each failure. */
export const withFailures = (count: string, failures: Failure[]) =>
  [count, ...failures.map(({ what, why }) => (why ? `${what}：${why}` : what))].join('\n')
