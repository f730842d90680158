import { getLocationPoint } from '../location/sampler'
import { composeWatermarkBytes } from './compose-watermark'
import type { PickedFile } from './cos-upload'
import { readLocalFile, writeLocalFile } from './local-file'
import { buildWatermarkText, placeText, UNKNOWN, type WatermarkMeta } from './watermark-rules'

/**
 * Stamps a photo with when, where, for which order and by whom it was taken. Gives a copy, as JPEG.
 */
export async function applyWatermark(file: PickedFile, meta: WatermarkMeta): Promise<PickedFile> {
  // Documents may be large: they are not read to find that they are no photos.
  if (file.mimeType && !file.mimeType.startsWith('image/')) throw new Error('水印源图解码失败')
  const line = buildWatermarkText(meta, await resolveCoords(meta))
  const stamped = await composeWatermarkBytes(await readLocalFile(file.uri), line)
  const stem = (file.name ?? 'photo').replace(/\.[a-z0-9]{1,8}$/i, '') || 'photo'
  return {
    uri: writeLocalFile(`service-photo-wm-${Date.now()}.jpg`, stamped, 'image/jpeg'),
    size: stamped.length,
    name: `${stem}-wm.jpg`,
    mimeType: 'image/jpeg',
  }
}

/** Where the device is, else the place that the caller knows. */
async function resolveCoords({ lat, lng }: WatermarkMeta): Promise<string> {
  const { coords } = await getLocationPoint({ timeoutMs: 6000 })
  const measured = placeText(coords?.latitude, coords?.longitude)
  return measured === UNKNOWN ? placeText(lat, lng) : measured
}
