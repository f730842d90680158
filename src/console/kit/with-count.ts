/** A tab's or a chip's label with what waits behind it: "待审核（3）"; the bare label for none. */
export const withCount = (label: string, count = 0) => (count > 0 ? `${label}（${count}）` : label)
