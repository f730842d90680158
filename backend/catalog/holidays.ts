const FIXED_DAYS = ['01-01', '05-01', '05-02', '10-01', '10-02', '10-03']

/** The four days of the Spring Festival, Qingming, the Dragon Boat and the Mid-Autumn Festival. */
const MOVING_DAYS: Record<string, string[]> = {
  2026: ['02-16', '02-17', '02-18', '02-19', '04-05', '06-19', '09-25'],
  2027: ['02-05', '02-06', '02-07', '02-08', '04-05', '06-09', '09-15'],
  2028: ['01-25', '01-26', '01-27', '01-28', '04-04', '05-28', '10-03'],
  2029: ['02-12', '02-13', '02-14', '02-15', '04-04', '06-16', '09-22'],
  2030: ['02-02', '02-03', '02-04', '02-05', '04-05', '06-05', '09-12'],
}

const holidaysOf = (year: number) =>
  [...FIXED_DAYS, ...(MOVING_DAYS[year] ?? [])].sort().map((day) => `${year}-${day}`)

/** Whether "YYYY-MM-DD" is a statutory holiday. The bridge days around them are none. */
export const isHoliday = (date: string) => holidaysOf(Number(date.slice(0, 4))).includes(date)

/** The holidays of this year and the next from today on: "2026年10月1、2、3日，2027年1月1日". */
export function holidaysAhead(today: string) {
  const year = Number(today.slice(0, 4))
  const months: Record<string, string> = {}
  for (const date of [...holidaysOf(year), ...holidaysOf(year + 1)]) {
    const month = `${date.slice(0, 4)}年${Number(date.slice(5, 7))}月`
    const others = months[month] ? `${months[month]}、` : ''
    if (date >= today) months[month] = others + Number(date.slice(8))
  }
  return Object.entries(months)
    .map(([month, days]) => `${month}${days}日`)
    .join('，')
}
