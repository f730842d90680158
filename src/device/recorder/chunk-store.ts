/** Holds the seconds of a browser's takes, as they come: a reload loses at most the last one. */
const STORE = 'chunks'

/** What the browser would not keep, until the page is left. */
const unsaved = new Map<string, Map<number, ArrayBuffer>>()
let database: Promise<IDBDatabase> | undefined

async function transact<T>(mode: IDBTransactionMode, work: (store: IDBObjectStore) => T) {
  database ??= new Promise((resolve, reject) => {
    const request = indexedDB.open('recordings', 1)
    request.onupgradeneeded = () =>
      request.result.createObjectStore(STORE, { keyPath: ['take', 'at'] })
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })
  const transaction = (await database).transaction(STORE, mode)
  const result = work(transaction.objectStore(STORE))
  await new Promise((resolve, reject) => {
    transaction.oncomplete = resolve
    transaction.onabort = () => reject(transaction.error)
  })
  return result
}

const allOf = (take: string) => IDBKeyRange.bound([take, 0], [take, Number.POSITIVE_INFINITY])

export async function saveChunk(take: string, at: number, bytes: ArrayBuffer) {
  await transact('readwrite', (store) => store.put({ take, at, bytes })).catch(() => {
    unsaved.set(take, (unsaved.get(take) ?? new Map()).set(at, bytes))
  })
}

export async function readChunks(take: string): Promise<ArrayBuffer[]> {
  const chunks = new Map(unsaved.get(take))
  const saved = await transact('readonly', (store) => store.getAll(allOf(take))).catch((error) => {
    if (chunks.size === 0) throw error
  })
  for (const { at, bytes } of saved?.result ?? []) chunks.set(at, bytes)
  return [...chunks].sort(([a], [b]) => a - b).map(([, bytes]) => bytes)
}

export async function deleteChunks(take: string) {
  unsaved.delete(take)
  await transact('readwrite', (store) => store.delete(allOf(take)))
}
