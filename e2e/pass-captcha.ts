import type { Platform } from '@backend/core/platform'
import type { Page } from 'playwright-core'

/**
 * Drags the slider of the puzzle that stands before every SMS code. `missBy`, in picture units,
 * lets the piece go beside the gap.
 */
export async function passCaptcha(page: Page, backend: Platform, missBy = 0) {
  const slider = page.getByTestId('captcha-slider')
  const box = (await slider.boundingBox({ timeout: 10_000 }))!
  const { gapX } = backend.levers.records('slider_captchas').at(-1) as unknown as { gapX: number }
  // The piece starts at 8 and goes 242 while the thumb goes 256, on a track of 300.
  const distance = (((gapX + missBy - 8) * 256) / 242) * (box.width / 300)
  const x = box.x + 22
  const y = box.y + 22
  await page.mouse.move(x, y)
  await page.mouse.down()
  await page.mouse.move(x + distance, y, { steps: 8 })
  await page.mouse.up()
}
