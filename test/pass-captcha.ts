import type { Platform } from '@backend/core/platform'
import { fireEvent, screen } from 'expo-router/testing-library'

/**
 * Solves the slider puzzle that stands before every SMS code, once it is on screen. `missBy`, in
 * picture units, lets the piece go beside the gap.
 */
export async function passCaptcha(backend: Platform, missBy = 0) {
  const slider = await screen.findByTestId('captcha-slider')
  const { gapX } = backend.levers.records('slider_captchas').at(-1) as unknown as { gapX: number }
  // The piece starts at 8 and goes 242 while the thumb goes 256.
  const distance = ((gapX + missBy - 8) * 256) / 242
  fireEvent(slider, 'responderGrant', { nativeEvent: { pageX: 0 } })
  fireEvent(slider, 'responderMove', { nativeEvent: { pageX: distance } })
  fireEvent(slider, 'responderRelease', { nativeEvent: { pageX: distance } })
}
