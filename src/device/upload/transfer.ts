import { CANCELED_TEXT, CosError } from './cos-error'
import { sendFile } from './send-file'

export interface FileRequest {
  method: 'PUT' | 'POST'
  url: string
  headers: Record<string, string>
  file: { uri: string; name: string; type: string }
  /** The field of a form that holds the file. Without one the file is the whole body. */
  field?: string
  /** Called with whole percents. */
  onProgress: (percent: number) => void
  /** Goes on while the app is out of sight, and waits for a line: for what nobody waits for. */
  unattended?: boolean
}

interface Transfer extends FileRequest {
  uploadId: string
  /** The message when there is no connection. */
  lostText: string
}

/** The one request in flight of each upload. */
const active = new Map<string, AbortController>()

/**
 * Stops the request in flight. Between two requests of an upload there is nothing to stop: it goes
 * on.
 */
export function cancelUpload(uploadId: string) {
  active.get(uploadId)?.abort()
  active.delete(uploadId)
}

/** Sends a file of any size, and tells how far it has come. */
export async function transfer({ uploadId, lostText, ...request }: Transfer) {
  const abort = new AbortController()
  active.set(uploadId, abort)
  try {
    return await sendFile(request, abort.signal)
  } catch {
    if (abort.signal.aborted) throw new CosError('CANCELED', CANCELED_TEXT)
    throw new CosError('NETWORK', lostText)
  } finally {
    if (active.get(uploadId) === abort) active.delete(uploadId)
  }
}
