import { asOrder } from './order-answer'

test.each([
  ['16:00', '16:00'],
  ['16:00:00', '16:00'],
  // A cleaning comes within some hours, and moves to a band only while it has one.
  ['09:00-12:00', '09:00-12:00'],
])('an order for %s is one for %s', (scheduled_time, time) => {
  const order = asOrder({ id: 1, order_no: 'A1', status: 'pending_dispatch', scheduled_time })
  expect(order.scheduled_time).toBe(time)
})
