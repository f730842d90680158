/**
 * The records that the backend has left out of a list, or on which its clock has failed. That stops no
 * other record, and so no test: but for whoever looks in here.
 */
export const brokenRecords: string[] = []

const { error } = console
console.error = (...said) => {
  if (/^\[backend\] \S+ \d+: /.test(String(said[0]))) brokenRecords.push(said[0])
  error(...said)
}
