import { openExternal } from '@/core/shell/open-external'

/** Hands a number to the dialler, however it is written. */
export function dialPhone(phone = '') {
  const number = phone.replace(/[^\d+]/g, '')
  if (number) void openExternal(`tel:${number}`)
}
