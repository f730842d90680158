// What phones know beside React Native's own types. What browsers alone have is optional here:
// shared files have to ask whether it is there, or need a variant of their own for browsers.
// This file also stands in for "papaparse", which only consoles use: its types bring Node's.

/**
 * The engine ends the app over what is newer than ES2022, but for these. It has no `toSorted`.
 */
interface Array<T> {
  findLast<S extends T>(test: (value: T, at: number) => value is S): S | undefined
  findLast(test: (value: T, at: number) => unknown): T | undefined
  findLastIndex(test: (value: T, at: number) => unknown): number
  toReversed(): T[]
  with(at: number, value: T): T[]
}
interface ReadonlyArray<T> {
  findLast<S extends T>(test: (value: T, at: number) => value is S): S | undefined
  findLast(test: (value: T, at: number) => unknown): T | undefined
  findLastIndex(test: (value: T, at: number) => unknown): number
  toReversed(): T[]
  with(at: number, value: T): T[]
}

/** Expo adds these to the engine and to React Native. */
declare class TextDecoder {
  decode(input?: ArrayBufferView, options?: { stream?: boolean }): string
}
interface FormData {
  entries(): IterableIterator<[name: string, value: unknown]>
}

/** Phones take a `resolve` too, and no notice of the cache. */
declare function setTimeout(handler: (value: unknown) => void, milliseconds?: number): number
interface RequestInit {
  cache?: 'no-store'
}

declare var document: undefined
declare var navigator: {
  userAgent?: string
  locks?: { request<T>(name: string, work: () => Promise<T>): Promise<T> }
}
declare var scheduler: { postTask(work: () => void): Promise<void> } | undefined
