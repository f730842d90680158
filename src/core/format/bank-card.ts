/**
 * What looks mistyped in a bank card's number: its last digit follows from the others. A few old
 * cards have no such digit, so this is told and refuses nothing.
 */
export function cardDoubt(typed: string): string | undefined {
  const digits = [...typed.normalize('NFKC').replace(/\s/g, '')].reverse().map(Number)
  const sum = digits
    .map((digit, at) => (at % 2 ? digit * 2 - (digit > 4 ? 9 : 0) : digit))
    .reduce((all, digit) => all + digit, 0)
  if (digits.length === 0 || (digits.length >= 15 && digits.length <= 19 && sum % 10 === 0)) return
  return '卡号可能有误，请对照银行卡核对'
}
