const DECIMAL = /^[+-]?(\d+\.?\d*|\.\d+)$/

/**
 * Reads what was typed for a number: null for nothing, NaN for what is none, such as "12o", "1e3"
 * or "Infinity". Chinese keyboards also write full-width digits, and "。" for the point.
 */
export function parseNumber(text: string) {
  const plain = text.normalize('NFKC').replace('。', '.').trim()
  if (plain === '') return null
  return DECIMAL.test(plain) && Number.isFinite(Number(plain)) ? Number(plain) : Number.NaN
}

/** Yuan as the books write them: "¥12.50". */
export const fmtAmount = (yuan?: number | string | null) => `¥${(Number(yuan) || 0).toFixed(2)}`

export const isPositive = (text: string) => (parseNumber(text) ?? 0) > 0

export function isWholeBetween(text: string, least: number, most: number) {
  const number = parseNumber(text) ?? Number.NaN
  return Number.isInteger(number) && number >= least && number <= most
}
