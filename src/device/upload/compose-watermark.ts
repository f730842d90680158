import { base64ToBytes, bytesToBase64 } from './base64'
import { drawOnPage } from './drawing-page'

/**
 * Writes a line of text near a photo's bottom edge. Gives it upright and in its own size, as JPEG.
 */
export async function composeWatermarkBytes(
  bytes: Uint8Array,
  text: string,
): Promise<Uint8Array<ArrayBuffer>> {
  return base64ToBytes(await drawOnPage(bytesToBase64(bytes), text))
}
