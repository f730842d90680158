/** Chance that is the same each time for the same seed. */
export function diceOf(seed: number) {
  let state = Math.imul(seed + 1, 0x9e3779b1)
  const next = () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
  const between = (least: number, most: number) => least + Math.floor(next() * (most - least + 1))
  return {
    /** A whole number from `least` to `most`. */
    between,
    one: <Item>(items: readonly Item[]): Item => items[between(0, items.length - 1)]!,
    shuffled: <Item>(items: readonly Item[]) =>
      items
        .map((item) => ({ item, place: next() }))
        .sort((a, b) => a.place - b.place)
        .map(({ item }) => item),
    /** True so many times of a hundred. */
    isIn: (hundred: number) => next() * 100 < hundred,
  }
}

export type Dice = ReturnType<typeof diceOf>
