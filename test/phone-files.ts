import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath, pathToFileURL } from 'node:url'

/**
 * Holds the local files of a phone. They leave it in a form, or as a request's whole body, which
 * name a file by its address. `installPhoneUploads()` brings both; in a test whose code reads
 * files, `jest.mock('expo-file-system', () => require('@test/phone-files').fileSystem)` as well.
 */
const folder = mkdtempSync(join(tmpdir(), 'phone-'))
afterAll(() => rmSync(folder, { recursive: true, force: true }))

/** Makes a file, and gives its address. */
export function phoneFile(name: string, content: string | Uint8Array): string {
  const path = join(folder, name)
  writeFileSync(path, content)
  return pathToFileURL(path).href
}

const bytesAt = (uri: string) => new Uint8Array(readFileSync(fileURLToPath(uri)))

export const fileSystem = {
  Paths: { cache: pathToFileURL(folder).href },
  File: class {
    readonly uri: string
    constructor(...parts: string[]) {
      this.uri = parts.join('/')
    }
    get exists() {
      return existsSync(fileURLToPath(this.uri))
    }
    get size() {
      return this.exists ? bytesAt(this.uri).length : 0
    }
    delete = () => rmSync(fileURLToPath(this.uri))
    bytes = async () => bytesAt(this.uri)
    write = (bytes: Uint8Array) => writeFileSync(fileURLToPath(this.uri), bytes)
  },
}

type LocalFile = { uri: string; name: string; type: string }
const isLocal = (value: unknown): value is LocalFile =>
  typeof (value as Partial<LocalFile> | null)?.uri === 'string'

/** Gives a part that can tell its bytes: the phone's `fetch` sends no other. */
function fileOf(part: LocalFile) {
  if (!('bytes' in part)) throw new TypeError('Unsupported FormDataPart implementation')
  return new File([bytesAt(part.uri)], part.name, { type: part.type })
}

export function installPhoneUploads() {
  const PlatformForm = globalThis.FormData
  class PhoneForm extends PlatformForm {
    override append(name: string, value: unknown) {
      super.append(name, (isLocal(value) ? fileOf(value) : value) as string)
    }
  }
  Object.assign(globalThis, { FormData: PhoneForm, XMLHttpRequest: PhoneRequest })
}

/** Does what uploads use of XMLHttpRequest, on the `fetch` of the test. */
class PhoneRequest {
  status = 0
  responseText = ''
  upload = { onprogress: (_: Pick<ProgressEvent, 'lengthComputable' | 'loaded' | 'total'>) => {} }
  onload = () => {}
  onerror = () => {}
  onabort = () => {}
  onloadend = () => {}
  private readonly aborting = new AbortController()
  private readonly headers: Record<string, string> = {}
  private target = { method: '', url: '' }

  open = (method: string, url: string) => {
    this.target = { method, url }
  }
  setRequestHeader = (name: string, value: string) => {
    this.headers[name] = value
  }
  abort = () => this.aborting.abort()

  async send(body: unknown) {
    const { method, url } = this.target
    const { signal } = this.aborting
    try {
      const content = (isLocal(body) ? bytesAt(body.uri) : body) as BodyInit
      this.tell(50)
      const answer = await fetch(url, { method, headers: this.headers, body: content, signal })
      this.responseText = await answer.text()
      this.status = answer.status
      this.tell(100)
      this.onload()
    } catch {
      if (signal.aborted) this.onabort()
      else this.onerror()
    }
    this.onloadend()
  }

  private tell(loaded: number) {
    this.upload.onprogress({ lengthComputable: true, loaded, total: 100 })
  }
}
