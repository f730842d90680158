import { createHash, randomUUID } from 'node:crypto'
import { createReadStream, mkdirSync } from 'node:fs'
import { rename, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { ReadableStream as NodeStream } from 'node:stream/web'

/**
 * The bytes of uploaded files, each under its hash: no name that a caller gives ever becomes a path,
 * and an upload that is repeated takes no further room. Who may have them is for the records to say.
 */
export interface Blobs {
  save(chunks: AsyncIterable<Uint8Array>): Promise<{ hash: string; size: number }>
  /** The bytes from `start` to `end`, both included. */
  read(hash: string, start: number, end: number): ReadableStream<Uint8Array>
}

export const openBlobs = (folder?: string) => (folder ? onDisk(folder) : inMemory())

function onDisk(folder: string): Blobs {
  mkdirSync(folder, { recursive: true })
  return {
    async save(chunks) {
      const path = join(folder, `${randomUUID()}.part`)
      const { measured, result } = measure(chunks)
      try {
        await writeFile(path, measured)
        await rename(path, join(folder, result().hash))
      } catch (error) {
        await rm(path, { force: true })
        throw error
      }
      return result()
    },
    read(hash, start, end) {
      // The file is opened when somebody reads, and closed when they stop. `Readable.toWeb` would
      // hold it open for a HEAD request, and can throw outside of any handler once it is cancelled.
      async function* chunks() {
        yield* createReadStream(join(folder, hash), { start, end })
      }
      return NodeStream.from(chunks()) as ReadableStream<Uint8Array>
    },
  }
}

function inMemory(): Blobs {
  const blobs = new Map<string, Blob>()
  return {
    async save(chunks) {
      const { measured, result } = measure(chunks)
      const parts: BlobPart[] = []
      for await (const chunk of measured) parts.push(chunk as Uint8Array<ArrayBuffer>)
      blobs.set(result().hash, new Blob(parts))
      return result()
    },
    read(hash, start, end) {
      const blob = blobs.get(hash)
      if (!blob) throw new Error(`No blob ${hash}`)
      return blob.slice(start, end + 1).stream()
    },
  }
}

/** Takes size and hash of what passes through. */
function measure(chunks: AsyncIterable<Uint8Array>) {
  const sha = createHash('sha256')
  let size = 0
  let hash: string | undefined
  const measured = (async function* () {
    for await (const chunk of chunks) {
      sha.update(chunk)
      size += chunk.length
      yield chunk
    }
  })()
  return {
    measured,
    result() {
      hash ??= sha.digest('hex')
      return { hash, size }
    },
  }
}
