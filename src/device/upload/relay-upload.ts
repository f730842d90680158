import { ApiError, BASE, getApiToken, NO_ANSWER, NoAnswer } from '@/core/api/api'
import type { UploadedMedia } from './media-upload'
import { transfer } from './transfer'

/**
 * Sends a file of any size to the backend, and fails as `api` does. It has no time limit: a film
 * takes as long as the line needs. `onProgress` gets whole percents.
 */
export async function uploadLocal(
  uri: string,
  fileName: string,
  mimeType: string,
  onProgress: (percent: number) => void = () => {},
): Promise<UploadedMedia> {
  const token = await getApiToken()
  const { status, text } = await transfer({
    uploadId: fileName,
    method: 'POST',
    url: `${BASE}/api/v1/upload`,
    headers: token ? { Authorization: `Bearer ${token}` } : {},
    file: { uri, name: fileName, type: mimeType },
    field: 'file',
    onProgress,
    lostText: NO_ANSWER,
  })
  const answer = parsed(text)
  if (status < 200 || status >= 300) throw new ApiError(status, answer)
  if (!answer?.key) throw new NoAnswer()
  return { key: answer.key, url: answer.url ?? '' }
}

function parsed(text: string): Partial<UploadedMedia> | null {
  try {
    return JSON.parse(text)
  } catch {
    return null
  }
}
