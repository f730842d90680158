import { CANCELED_TEXT, CosError } from './cos-error'

type Transfer = {
  uploadId: string
  method: 'PUT' | 'POST'
  url: string
  headers: Record<string, string>
  body: Blob | FormData
  /** Called with whole percents. */
  onProgress: (percent: number) => void
  /** The message when there is no connection. */
  lostText: string
}

/** The one request in flight of each upload. */
const active = new Map<string, XMLHttpRequest>()

/**
 * Stops the request in flight. Between two requests of an upload there is nothing to stop: it goes
 * on.
 */
export function cancelUpload(uploadId: string) {
  active.get(uploadId)?.abort()
  active.delete(uploadId)
}

/**
 * Sends a file and tells how far it has come. `fetch` does not: uploads go through XMLHttpRequest,
 * which phones have as well.
 */
export function transfer({ uploadId, method, url, headers, body, onProgress, lostText }: Transfer) {
  return new Promise<{ status: number; text: string }>((resolve, reject) => {
    const request = new XMLHttpRequest()
    request.open(method, url)
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value)
    request.upload.onprogress = ({ lengthComputable, loaded, total }) => {
      if (!lengthComputable || total <= 0) return
      onProgress(Math.min(100, Math.round((loaded / total) * 100)))
    }
    request.onload = () => resolve({ status: request.status, text: request.responseText })
    request.onerror = () => reject(new CosError('NETWORK', lostText))
    request.onabort = () => reject(new CosError('CANCELED', CANCELED_TEXT))
    request.onloadend = () => {
      if (active.get(uploadId) === request) active.delete(uploadId)
    }
    active.set(uploadId, request)
    request.send(body)
  })
}
