import { REVIEW } from '../orders/order-test-world'
import { ordersIn } from './family-steps'
import { hers } from './visit-steps'
import type { Actor, Json, Step } from './world'

const TICKETS = 'support/tickets'

const ticketsOf = async ({ ask }: Actor): Promise<Json[]> => (await ask('GET', TICKETS)).tickets

const writesIntoATicket: Omit<Step, 'who'> = {
  to: ticketsOf,
  take: ({ ask, dice }, { id }) =>
    dice.isIn(70)
      ? ask('POST', `${TICKETS}/${id}/messages`, { content: '请问有进展吗？' })
      : ask('POST', `${TICKETS}/${id}/feedback`, { resolved: dice.isIn(50) }),
}

/** What people say to each other, and what comes of it. */
export const TALK_STEPS: Record<string, Step> = {
  'complains about an order': {
    who: 'family',
    often: 2,
    to: ordersIn('completed', 'in_service', 'pending_visit', 'refunding'),
    take: ({ ask, dice }, { id }) =>
      ask('POST', `orders/${id}/complaint`, {
        type: dice.one(['service_attitude', 'service_quality', 'late_early', 'other']),
        content: `护理员第${dice.between(1, 99)}次迟到，老人一直在等`,
        images: [],
      }),
  },
  'brings a complaint on': {
    who: 'staff',
    often: 3,
    to: async ({ ask }) => (await ask('GET', 'admin/qc/complaints?status=open')).rows,
    take: ({ ask, dice }, { id, status }) =>
      status === 'submitted'
        ? ask('POST', `admin/qc/complaints/${id}/accept`, { acceptedRemark: '正在核实' })
        : ask('POST', `admin/qc/complaints/${id}/resolve`, {
            resolvedRemark: '已与双方核实',
            resultType: dice.one(['negotiated', 'compensation', 'rejected', 'transfer_refund']),
          }),
  },
  'asks customer service': {
    who: 'family',
    async take({ ask, dice }) {
      const { list } = await ask('GET', 'orders?pageSize=100')
      const subject = `第${dice.between(1, 999)}次咨询`
      const asked = { category: 'consult', subject, content: '能换一位护理员吗？' }
      await ask('POST', TICKETS, { ...asked, orderId: dice.one<Json>(list)?.id })
    },
  },
  'writes into a ticket of the family': { ...writesIntoATicket, who: 'family' },
  'writes into a ticket of hers': { ...writesIntoATicket, who: 'caregiver' },
  'works on a ticket': {
    who: 'staff',
    often: 2,
    to: async ({ ask }) => (await ask('GET', 'admin/support/tickets')).tickets,
    take: ({ ask, dice }, { id }) =>
      ask(
        'POST',
        `admin/support/tickets/${id}/${dice.one(['reply', 'ruling', 'process', 'resolve', 'reopen'])}`,
        { content: '已为您安排', ruling: '维持原处理' },
      ),
  },
  'writes to her caregiver': {
    who: 'family',
    to: ordersIn('pending_visit'),
    take: ({ ask }, { id }) => ask('POST', `orders/${id}/messages`, { content: '门口有停车位' }),
  },
  'writes to the family': {
    who: 'caregiver',
    to: hers(({ status }) => status === 'pending_visit'),
    take: ({ ask }, { id }) =>
      ask('POST', `caregiver/orders/${id}/messages`, { content: '我已出发' }),
  },
  'reviews a visit': {
    who: 'family',
    to: ordersIn('completed'),
    take: ({ ask, dice }, { id: orderId }) =>
      ask('POST', 'reviews', {
        ...REVIEW,
        orderId,
        star: dice.between(1, 5),
        content: dice.one(['很细心', '像骗子一样']),
      }),
  },
  'decides on a review': {
    who: 'staff',
    to: async ({ ask }) => (await ask('GET', 'admin/reviews?pageSize=50')).list,
    take: ({ ask, dice }, { id }) =>
      ask('POST', `admin/reviews/${id}/${dice.one(['approve', 'reject', 'hide', 'unhide'])}`, {
        reason: '内容不实',
      }),
  },
}
