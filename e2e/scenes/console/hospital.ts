import { type Levers, type Scene, tap } from '../../screens/scene'

const stage = (levers: Levers) => levers.addMedicalOrders(undefined)

/** The hospitals' console has its own colours, and no theme. */
const scene = (path: string, more: Partial<Scene> = {}): Scene => ({
  path: `/hospital${path}`,
  dark: false,
  ...more,
})

const SKELETONS = [
  ...['providers', 'staff', 'cert-audit', 'risk-rules', 'ltc-catalog', 'agreements'],
  ...['patients', 'order-detail', 'refunds', 'ltc-ledger', 'archive', 'archive-destroy'],
]

export const scenes: Scene[] = [
  scene('', { reads: false }),
  scene('', { note: 'login', as: null }),
  scene('', { note: 'not admitted', as: 'chengdu', steps: tap('确定') }),
  scene('/dispatch', { reads: false, as: 'hq' }),
  ...SKELETONS.map((name) => scene(`/${name}`, { reads: false })),
  scene('/orders', { stage, empty: true }),
  scene('/orders', { note: 'rejection', stage, steps: tap('现场评估驳回') }),
  scene('/assessments', { stage, empty: true }),
  scene('/prescriptions', { stage, empty: true }),
  scene('/consents', { stage, empty: true }),
  scene('/records', {
    stage,
    empty: true,
  }),
  scene('/records', {
    note: 'with evidence',
    stage,
    steps: (page) => page.getByRole('radio', { name: /^工单 #10 / }).click(),
  }),
]
