import { fromUint8Array, toUint8Array } from 'js-base64'

export const bytesToBase64 = (bytes: Uint8Array): string => fromUint8Array(bytes)

/**
 * Reads Base64, and is lenient: white space is skipped, and a character that has no place there
 * counts as 0.
 */
export const base64ToBytes = (text: string): Uint8Array<ArrayBuffer> =>
  toUint8Array(text.replace(/\s/g, '').replace(/[^A-Za-z0-9+/=]/g, 'A'))
