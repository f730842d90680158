import { File, UploadType } from 'expo-file-system'
import { percentOf } from '@/core/api/send-body'
import type { FileRequest } from './transfer'

/**
 * Sends a file straight from the disk. XMLHttpRequest does so on Android only: iPhones would read
 * all of it into the memory first.
 */
export async function sendFile(request: FileRequest, signal: AbortSignal) {
  const { method, url, headers, file, field, onProgress, unattended } = request
  const task = new File(file.uri).createUploadTask(url, {
    httpMethod: method,
    headers,
    mimeType: file.type,
    uploadType: field ? UploadType.MULTIPART : UploadType.BINARY_CONTENT,
    fieldName: field,
    sessionType: unattended ? 'background' : 'foreground',
    onProgress: ({ bytesSent, totalBytes }) => {
      if (totalBytes > 0) onProgress(percentOf(bytesSent, totalBytes))
    },
    signal,
  })
  try {
    const { status, body } = await task.uploadAsync()
    return { status, text: body }
  } finally {
    task.release()
  }
}
