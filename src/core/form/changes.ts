import { replaceEqualDeep } from '@tanstack/react-query'

export const isSame = (one: unknown, other: unknown) => replaceEqualDeep(one, other) === one

/** Of what a form would send, only what differs from what it began with. */
export const changesOf = <Body extends object>(before: Body, after: Body) =>
  Object.fromEntries(
    Object.entries(after).filter(([name, value]) => !isSame(before[name as keyof Body], value)),
  ) as Partial<Body>
