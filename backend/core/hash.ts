import { createHash } from 'node:crypto'

/** What is kept in the place of a secret, or of a request that only has to be known again. */
export const hash = (text: string) => createHash('sha256').update(text).digest('base64url')
