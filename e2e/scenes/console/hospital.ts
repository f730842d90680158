import { type Levers, type Scene, tap } from '../../screens/scene'

const stage = (levers: Levers) => levers.addMedicalOrders(undefined)

/** A scene of the hospitals' console, which has its own colours, and no theme. */
const scene = (path: string, more: Partial<Scene> = {}): Scene => ({
  path: `/hospital${path}`,
  dark: false,
  ...more,
})

const SKELETONS = [
  'providers',
  'staff',
  'cert-audit',
  'risk-rules',
  'ltc-catalog',
  'agreements',
  'patients',
  'order-detail',
  'refunds',
  'ltc-ledger',
  'archive',
  'archive-destroy',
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
    steps: (page) => page.getByRole('radio', { name: /工单 #10 / }).click(),
  }),
  scene('/items'),
  scene('/items', { note: 'editor', steps: tap('+ 新建项目') }),
  scene('/certs', { as: 'hq-hospital' }),
  scene('/certs', { note: 'editor', as: 'hq-hospital', steps: tap('新增/更新资质') }),
  scene('/alerts'),
  scene('/alerts', { note: 'scanned', stage, steps: tap('执行规则扫描') }),
  scene('/alerts', {
    note: 'handling',
    stage,
    async steps(page) {
      await tap('执行规则扫描')(page)
      await page.getByRole('button', { name: '处置', exact: true }).first().click()
    },
  }),
  scene('/quality-ledger', { stage, empty: true }),
  scene('/quality-ledger', {
    note: 'new incident',
    async steps(page) {
      await page.getByRole('tab', { name: '不良事件' }).click()
      await tap('登记不良事件')(page)
    },
  }),
  scene('/quality', { stage, as: 'hq' }),
  scene('/reports', { stage, empty: true }),
  scene('/settlement'),
  scene('/settlement', {
    note: 'generated',
    stage: (levers) => void levers.addMedicalOrder({ status: 'completed' }),
    steps: tap('生成结算台账'),
  }),
]
