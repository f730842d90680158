import { existsSync, readdirSync, statSync } from 'node:fs'
import { join } from 'node:path'

/** What the person who starts the backend has to mend. Its message is all that they need. */
export class DataFault extends Error {}

const WAY_OUT = 'Bring it back from a backup, or begin anew with "npm start -- --fresh".'

/**
 * Whether a data folder holds nothing yet. Stops where only its store is gone: that would begin anew
 * with sample data, and nobody would notice before the next login.
 */
export function isNewFolder(dataDir: string, file: string) {
  const hasStore = existsSync(file) && statSync(file).size > 0
  const blobs = join(dataDir, 'blobs')
  const hasMore =
    existsSync(keyFileIn(dataDir)) || (existsSync(blobs) && readdirSync(blobs).length > 0)
  if (hasMore && !hasStore) {
    throw new DataFault(`${file} is missing or empty, but its folder holds other data. ${WAY_OUT}`)
  }
  return !hasStore
}

export const keyFileIn = (dataDir: string) => join(dataDir, 'secret.key')

export const lostKey = (file: string) =>
  new DataFault(
    `${file} is missing or empty: without it the stored secrets cannot be read. ${WAY_OUT}` +
      ' Where the setting BACKEND_SECRET_KEY was used, start with it.',
  )

export const otherKey = () =>
  new DataFault(
    'The stored secrets were locked with another key.' +
      ' Start with the secret.key, or the setting BACKEND_SECRET_KEY, that was used before.',
  )
