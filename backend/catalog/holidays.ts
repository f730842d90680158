const FIXED_DAYS = ['01-01', '05-01', '05-02', '10-01', '10-02', '10-03']

/** The four days of the Spring Festival, Qingming, the Dragon Boat and the Mid-Autumn Festival. */
const MOVING_DAYS: Record<string, string[]> = {
  2026: ['02-16', '02-17', '02-18', '02-19', '04-05', '06-19', '09-25'],
  2027: ['02-05', '02-06', '02-07', '02-08', '04-05', '06-09', '09-15'],
  2028: ['01-25', '01-26', '01-27', '01-28', '04-04', '05-28', '10-03'],
  2029: ['02-12', '02-13', '02-14', '02-15', '04-04', '06-16', '09-22'],
  2030: ['02-02', '02-03', '02-04', '02-05', '04-05', '06-05', '09-12'],
}

/** Whether "YYYY-MM-DD" is a statutory holiday. The bridge days around them are none. */
export const isHoliday = (date: string) =>
  [...FIXED_DAYS, ...(MOVING_DAYS[date.slice(0, 4)] ?? [])].includes(date.slice(5))
