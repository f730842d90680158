import { Answer } from './answer'

/**
 * A document that changes only with its version: 304 for a caller who has it already. The apps
 * send the bare version as the tag, browsers the quoted one of the header.
 */
export function versioned(request: Request, version: string | number, body: unknown): Answer {
  const known = (request.headers.get('if-none-match') ?? '')
    .split(',')
    .map((tag) => tag.trim().replace(/^(W\/)?"(.*)"$/, '$2'))
  const headers = { etag: `"${version}"` }
  return known.includes(String(version))
    ? new Answer(304, undefined, headers)
    : new Answer(200, body, headers)
}
