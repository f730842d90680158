import { sendBody } from '@/core/api/send-body'
import { createFormDataFile } from './form-data-file'
import type { FileRequest } from './transfer'

/** Sends a file that the page holds. */
export async function sendFile({ file, field, ...request }: FileRequest, signal: AbortSignal) {
  const content = await createFormDataFile(file.uri, file.name, file.type)
  if (!field) return sendBody({ ...request, body: content, signal })
  const body = new FormData()
  body.append(field, content)
  return sendBody({ ...request, body, signal })
}
