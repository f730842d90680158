import { collection, type Db, type Row } from '../core/store'

interface Complaint extends Row {
  order_id: number
  caregiverName?: string
  caregiver_id?: number
  createdAt: string
}

interface Order extends Row {
  caregiver_id?: number
  trail?: { created_at: string; lost?: number }[]
}

const complaints = collection<Complaint>('order_complaints')
const orders = collection<Order>('service_orders')

/** Whom a complaint is about was read from the steps of its order. From here on it says so itself. */
export function nameAccused(db: Db) {
  const isAccepted = ({ caregiverName }: Complaint) => caregiverName !== undefined
  db(complaints).each({ caregiver_id: undefined }, isAccepted, ({ id, order_id, createdAt }) => {
    const order = db(orders).get(order_id)
    const loss = order?.trail?.find((step) => step.lost && step.created_at > createdAt)
    db(complaints).update(id, { caregiver_id: loss?.lost ?? order?.caregiver_id })
  })
}
