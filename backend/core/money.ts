/** Yuan as cents. Money is added and shared in cents; answers and some records carry yuan. */
export const cents = (yuan: number) => Math.round(yuan * 100)

export const yuan = (cents: number) => cents / 100

/** Cents as notices and refusals write them: "¥12.50". */
export const moneyText = (cents: number) => `¥${yuan(cents).toFixed(2)}`
