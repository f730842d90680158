const UNIT = '(?:号楼|号院|单元|[年月日号栋幢座楼层室弄])'

// All are short: a long number must still be able to wrap in a narrow card.
const PIECES = [
  /(?:\d{4}年)?\d{1,2}月\d{1,2}日/.source,
  /\d{1,2}:\d\d[-~–]\d{1,2}:\d\d/.source,
  /\d{1,2}小时\d{1,2}分钟/.source,
  `[A-Z]?\\d{1,4}(?:-\\d{1,4}){1,3}${UNIT}?`,
  `\\d{1,5}(?:号楼|单元|[栋幢座])\\d{1,5}室?(?!\\d|${UNIT})`,
  `\\d{1,5}${UNIT}`,
]
const UNBREAKABLE = new RegExp(`(${PIECES.join('|')})`)

/**
 * Cuts a text around its dates, spans of time and door numbers, which are misread when a line ends
 * inside them. They stand at the odd places of the result.
 */
export const splitAtUnbreakable = (text: string) => text.split(UNBREAKABLE)
