/**
 * A phone number without its middle. Of a short one nothing is left: its ends would be all of it.
 */
export function maskedPhone(phone = '') {
  if (phone.length < 11) return phone && '****'
  return `${phone.slice(0, 3)}****${phone.slice(-4)}`
}

/** A name of which only its first character is told. */
export const maskedName = (name = '') => name && `${[...name][0]}**`

/** The last four signs, or fewer of a short name: enough to know it again. */
export function maskedAccount(text: string): string {
  const signs = [...text.replace(/\s/g, '')]
  const shown = Math.min(4, Math.floor(signs.length / 3))
  return '*'.repeat(signs.length - shown) + signs.slice(signs.length - shown).join('')
}

export const maskedIdCardNo = (number: string) =>
  `${number.slice(0, 3)}${'*'.repeat(11)}${number.slice(-4)}`
