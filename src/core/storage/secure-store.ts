import { AFTER_FIRST_UNLOCK, deleteItemAsync, getItemAsync, setItemAsync } from 'expo-secure-store'
import { localStore } from './local-store'

/** The longest value, in UTF-8 bytes, that every phone's key store takes. */
const PIECE_BYTES = 2048

/**
 * When the stored values can be read. The app may be started while the phone is locked: the login
 * must be readable then.
 */
const OPTIONS = { keychainAccessible: AFTER_FIRST_UNLOCK }

/**
 * The two generations of a long value, which lies in pieces. The entry under its own key names the
 * generation and the number of pieces. A save writes the other generation first and that entry
 * last, so whatever interrupts it leaves the whole old value or the whole new one.
 */
const GENERATIONS = ['a', 'b'] as const
type Generation = (typeof GENERATIONS)[number]

const pieceKey = (key: string, generation: Generation, index: number) =>
  `${key}.${generation}.${index}`

function splitHead(head: string | null) {
  const match = head?.match(/^pieces:([ab]):(\d+)$/)
  return match && { generation: match[1] as Generation, count: Number(match[2]) }
}

async function read(key: string): Promise<string | null> {
  const head = await getItemAsync(key, OPTIONS)
  const split = splitHead(head)
  if (!split) return head
  const pieces = await Promise.all(
    Array.from({ length: split.count }, (_, i) =>
      getItemAsync(pieceKey(key, split.generation, i), OPTIONS),
    ),
  )
  return pieces.includes(null) ? null : pieces.join('')
}

async function write(key: string, text: string) {
  const pieces = cut(text)
  let kept: Generation | undefined
  if (pieces.length > 1) {
    kept = splitHead(await getItemAsync(key, OPTIONS))?.generation === 'a' ? 'b' : 'a'
    for (const [i, piece] of pieces.entries()) {
      await setItemAsync(pieceKey(key, kept, i), piece, OPTIONS)
    }
  }
  await setItemAsync(key, kept ? `pieces:${kept}:${pieces.length}` : text, OPTIONS)
  await dropPieces(key, kept)
}

/**
 * Removes the pieces from the last to the first: an interrupted removal is found and ended by the
 * next one.
 */
async function dropPieces(key: string, kept?: Generation) {
  for (const generation of GENERATIONS) {
    if (generation === kept) continue
    let count = 0
    while ((await getItemAsync(pieceKey(key, generation, count), OPTIONS)) !== null) count++
    while (count--) await deleteItemAsync(pieceKey(key, generation, count), OPTIONS)
  }
}

/** Cuts a text into pieces, between characters and never inside one. */
function cut(text: string): string[] {
  const pieces = ['']
  let room = PIECE_BYTES
  for (const character of text) {
    const code = character.codePointAt(0)!
    const bytes = code < 0x80 ? 1 : code < 0x800 ? 2 : code < 0x10000 ? 3 : 4
    if (bytes > room) {
      pieces.push('')
      room = PIECE_BYTES
    }
    pieces[pieces.length - 1] += character
    room -= bytes
  }
  return pieces
}

/**
 * Stands in the local store for a value that lies here. An iPhone keeps its key store when the app
 * is deleted: without this note the value is that of a deleted app, and nobody's login any more.
 */
const LIES_HERE = 'in the key store'

/** The phone's store for secrets, used like the local store. */
export const secureStore = {
  async get(key: string): Promise<string | null> {
    const plain = await localStore.get(key)
    if (plain === LIES_HERE) return read(key)
    // Earlier versions kept everything in the local store: move what is still there.
    if (plain) await secureStore.set(key, plain).catch(() => {})
    return plain
  },
  async set(key: string, text: string): Promise<void> {
    await write(key, text)
    await localStore.set(key, LIES_HERE)
  },
  async remove(...keys: string[]): Promise<void> {
    await localStore.remove(...keys)
    await Promise.all(
      keys.map(async (key) => {
        await deleteItemAsync(key, OPTIONS)
        await dropPieces(key)
      }),
    )
  },
}
