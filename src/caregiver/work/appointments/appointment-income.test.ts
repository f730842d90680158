import { appointmentIncome } from './appointment-income'

test.each([
  [{ estimatedIncome: 0, total_amount: 100 }, 0],
  [{ estimatedIncome: null, total_amount: 100 }, 65],
  [{ total_amount: 99.99 }, 64.99],
  [{}, 0],
])('%j pays %d', (amounts, income) => {
  expect(appointmentIncome({ id: 1, status: 'pending_dispatch', ...amounts })).toBe(income)
})
