import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import Busboy from '@fastify/busboy'
import { Refusal } from './answer'
import type { Blobs } from './blobs'
import { chunksOf } from './read-body'

interface Expected {
  /** The name of the form's one file. */
  part: string
  /** Of the whole form, in bytes. */
  limit: number
  /** The type that the file is kept with. It may refuse the file before any of it is kept. */
  typeOf(sent: string): string
}

type SavedFile = { hash: string; size: number; type: string; name: string }

/** A multipart form with short fields and one file, which goes to the disk as it comes in. */
export async function streamForm(request: Request, blobs: Blobs, expected: Expected) {
  const fields: Record<string, string> = {}
  let saving: Promise<SavedFile> | undefined
  let file: Readable | undefined
  try {
    const headers = { 'content-type': request.headers.get('content-type') ?? '' }
    const form = new Busboy({ headers, limits: { files: 1, fields: 10, fieldSize: 100 } })
    const save = async (stream: Readable, name: string, sentType: string) => {
      const type = expected.typeOf(sentType)
      return { ...(await blobs.save(stream)), type, name }
    }
    form.on('field', (name, value) => {
      fields[name] = value
    })
    form.on('file', (part, stream, name = '', _encoding, sentType) => {
      // A form that is cut off fails in its file, also in one that nobody reads yet or ever will.
      stream.on('error', (error) => form.destroy(error))
      if (part !== expected.part) return void stream.resume()
      file = stream
      saving = save(stream, name, sentType)
      saving.catch((error) => form.destroy(error))
    })
    const chunks = Readable.from(chunksOf(request, expected.limit))
    await pipeline(
      chunks.map((chunk) => Buffer.from(chunk)),
      form,
    )
    return { fields, file: await saving }
  } catch (error) {
    file?.destroy()
    if (error instanceof Refusal) throw error
    // A full disk breaks the form off, and says so only afterwards.
    const failure = await saving?.catch((cause) => cause)
    if (failure?.code === 'ENOSPC') throw failure
    throw new Refusal(400, 'BAD_FORM', '请求提交失败：参数格式不正确，请重试')
  }
}
