import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import Busboy from '@fastify/busboy'
import { Refusal } from '../core/answer'
import type { Blobs } from '../core/blobs'
import { chunksOf, type Reader } from '../core/body'
import { secondsOf } from '../files/sound-length'
import type { StoredFile } from '../files/stored-files'

/** A day and a night of speech. */
const LIMIT = 600 * 1024 * 1024

export interface EndForm {
  fields: Record<string, string>
  recording?: Pick<StoredFile, 'hash' | 'size' | 'type' | 'seconds'>
}

/** The form that ends a service. Its recording goes to the disk as it comes in. */
export function readEndForm(blobs: Blobs): Reader<EndForm> {
  return async (request) => {
    const fields: EndForm['fields'] = {}
    let saving: Promise<EndForm['recording']> | undefined
    let file: Readable | undefined
    try {
      const headers = { 'content-type': request.headers.get('content-type') ?? '' }
      const form = new Busboy({ headers, limits: { files: 1, fields: 10, fieldSize: 100 } })
      form.on('field', (name, value) => {
        fields[name] = value
      })
      form.on('file', (name, stream, _fileName, _encoding, sentType) => {
        // A form that is cut off fails in its file, also in one that nobody reads yet or ever will.
        stream.on('error', (error) => form.destroy(error))
        if (name !== 'recording') return void stream.resume()
        file = stream
        // Whatever the sender calls it, it is never served as anything but a sound.
        const type = sentType.startsWith('audio/') ? sentType : 'audio/mp4'
        saving = blobs.save(stream).then((saved) => (saved.size ? { ...saved, type } : undefined))
        saving.catch((error) => form.destroy(error))
      })
      const chunks = Readable.from(chunksOf(request, LIMIT)).map((chunk) => Buffer.from(chunk))
      await pipeline(chunks, form)
      const saved = await saving
      const body = {
        fields,
        recording: saved && { ...saved, seconds: await secondsOf(blobs, saved) },
      }
      return { body, fingerprint: JSON.stringify(body) }
    } catch (error) {
      file?.destroy()
      if (error instanceof Refusal) throw error
      throw new Refusal(400, 'BAD_FORM', '请求提交失败：参数格式不正确，请重试')
    }
  }
}
