import { stripAddressRegionPrefix } from '@/core/format/address'

/** Changed, such a letter makes another street or building: 玉林北街 and 玉林南街. */
const TELLING = /[东南西北中上下前后左右内外新老一二三四五六七八九十甲乙丙丁]/

/**
 * Whether two texts for the same district name the same door, more or less exactly: one may lack a
 * region, an estate or a door that the other has, or be a letter off. Another number is another door.
 */
export function saysSame(
  one: string,
  other: string,
  region: Parameters<typeof stripAddressRegionPrefix>[1],
) {
  const [a, b] = [one, other].map((text) => partsOf(stripAddressRegionPrefix(text, region)))
  return (
    isAlike(a!.name, b!.name) &&
    (isBeginOf(a!.numbers, b!.numbers) || isBeginOf(b!.numbers, a!.numbers))
  )
}

/** "锦华苑3号楼2单元501" is 锦华苑, and there 3, 2 and 501. */
function partsOf(text: string) {
  const plain = text.normalize('NFKC').toLowerCase()
  const [name = ''] = /^[^\da-z]*/.exec(plain) ?? []
  return { name: name.replace(/[^\p{Letter}]/gu, ''), numbers: plain.match(/[\da-z]+/g) ?? [] }
}

function isAlike(one: string, other: string) {
  if (one.includes(other) || other.includes(one)) return true
  let from = 0
  while (one[from] === other[from]) from++
  let end = 0
  while (end < Math.min(one.length, other.length) - from && one.at(-1 - end) === other.at(-1 - end))
    end++
  const changed = [one, other].map((name) => name.slice(from, name.length - end))
  return changed.every((letters) => letters.length < 2 && !TELLING.test(letters))
}

/** Whether one text only goes on to name the door: 5栋 is not 3栋5单元. */
const isBeginOf = (few: string[], many: string[]) => few.every((number, at) => number === many[at])
