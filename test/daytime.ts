/**
 * Sets the clock to ten in the morning in China, from where it goes on: after 19:00 a visit "at
 * once" costs more, and late in the evening no hour of the day is left. Gives the ms by which it
 * is off, for a clock that has to agree.
 */
export function beginAtTen(ahead = 7_200_000 - (Date.now() % 86_400_000)) {
  const realNow = Date.now
  // Methods only: browsers run this text without the helpers that name other functions.
  Object.assign(Date, {
    now() {
      return realNow() + ahead
    },
  })
  globalThis.Date = new Proxy(Date, {
    construct(target, args, as) {
      return Reflect.construct(target, args.length ? args : [target.now()], as)
    },
  })
  return ahead
}
