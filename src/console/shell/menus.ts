import type { Path } from '@/core/router/safe-router'
import type { IconName } from '@/core/ui/icon/glyphs'
import type { PermissionCode } from './roles'

export type NavItem = {
  path: Path
  label: string
  icon: IconName
  /** The codes of which any one opens the entry; without codes it is open to all. */
  perms: PermissionCode[]
  /** The roles that alone may open the entry, if there are any. */
  roles?: string[]
  /** The sub-heading under which it stands in its group. */
  section?: string
}

export type NavGroup = { key: string; label: string; items: NavItem[] }

const entry = (
  path: Path,
  label: string,
  icon: IconName,
  perms: PermissionCode[],
  roles?: string[],
): NavItem => ({ path, label, icon, perms, roles })

const under = (section: string, items: NavItem[]) => items.map((item) => ({ ...item, section }))

const FIGURES: PermissionCode[] = [
  'order.view',
  'finance.view',
  'qc.view',
  'quality.view',
  'mall.view',
]
const RECORDS: PermissionCode[] = ['order.view', 'cs.chat', 'staff.view']
const FINANCE: PermissionCode[] = ['finance.view']
const CONTENT: PermissionCode[] = ['content.publish']
const ADMIN_ONLY = ['hq_admin']

export const NAV_GROUPS: NavGroup[] = [
  {
    key: 'overview',
    label: '经营总览',
    items: [
      entry('/admin/message-center', '统一消息中心', 'inbox', []),
      entry('/admin/dashboard', '经营驾驶舱', 'gauge-high', FIGURES),
      entry('/admin/statistics', '数据统计', 'chart-column', FIGURES),
      entry(
        '/admin/data-hub',
        '数据仓',
        'chart-line',
        ['order.view', 'finance.view', 'content.publish'],
        ADMIN_ONLY,
      ),
    ],
  },
  {
    key: 'org',
    label: '组织与网点',
    items: [
      entry(
        '/admin/region-overview',
        '全国点位总览',
        'earth-asia',
        ['staff.view', 'staff.manage'],
        ADMIN_ONLY,
      ),
      entry(
        '/admin/cities-status',
        '城市开通状态',
        'city',
        ['staff.view', 'staff.manage'],
        ADMIN_ONLY,
      ),
      entry('/admin/regions', '区域实例管理', 'map-location-dot', ['staff.manage']),
      entry('/admin/regions/org-tree', '组织架构', 'sitemap', ['staff.view', 'staff.manage']),
    ],
  },
  {
    key: 'fulfill',
    label: '订单与履约',
    items: [
      entry('/admin/orders', '订单调度', 'clipboard-list', ['order.view', 'order.dispatch']),
      entry('/admin/order-cancel-requests', '取消申请审核', 'clipboard-check', ['order.view']),
      entry('/admin/dispatch-rules', '调度规则', 'route', ['order.dispatch', 'staff.view']),
      entry('/admin/reviews', '评价管理', 'star', ['review.view']),
      entry('/admin/review', '资质审核', 'user-check', ['review.approve']),
      entry('/admin/quality', '质控中心', 'shield-halved', ['qc.view', 'quality.view']),
      entry('/admin/call-recordings', '通话录音管理', 'file-audio', [
        'order.view',
        'qc.view',
        'quality.view',
      ]),
    ],
  },
  {
    key: 'cs',
    label: '客服中心',
    items: [
      entry('/admin/support', '客服管理', 'headset', ['cs.chat']),
      entry('/admin/ai-workbench', '智能客服工作台', 'robot', ['cs.chat', 'staff.view']),
      entry('/admin/hq-support', '总部客服管理', 'gavel', ['cs.hq_manage']),
    ],
  },
  {
    key: 'service',
    label: '服务与商城',
    items: [
      entry('/admin/catalog', '服务目录定价', 'list-check', ['mall.edit', 'mall.view']),
      entry('/admin/packages', '组合套餐', 'box-open', ['mall.edit', 'mall.view']),
      entry('/admin/travel-fees', '出行费用', 'person-walking', ['mall.city_price']),
      entry('/admin/mall', '商城管理', 'store', ['mall.view', 'mall.edit', 'mall.city_price']),
    ],
  },
  {
    key: 'users',
    label: '用户与档案',
    items: [
      entry('/admin/users', '家属用户管理', 'users', RECORDS, ADMIN_ONLY),
      entry('/admin/elders', '老人档案', 'bed', RECORDS, ADMIN_ONLY),
      entry('/admin/assessments', '失能评估管理', 'notes-medical', RECORDS, ADMIN_ONLY),
      entry('/admin/care-plans', '护理计划管理', 'clipboard-check', RECORDS, ADMIN_ONLY),
      entry(
        '/admin/caregivers',
        '护工用户管理',
        'user-nurse',
        ['order.view', 'review.view', 'qc.view', 'finance.settle'],
        // Finance finds those whose money it works on.
        ['hq_admin', 'hq_finance'],
      ),
      entry('/admin/hk-providers', '家政服务商管理', 'handshake-angle', ['mall.edit', 'mall.view']),
      entry('/admin/hk-staff', '家政服务人员', 'user-tie', ['mall.edit', 'mall.view']),
      entry('/admin/accounts', '授权管理', 'key', ['staff.manage', 'staff.grant']),
    ],
  },
  {
    key: 'content',
    label: '内容管理',
    items: [
      entry('/admin/announcements', '公告管理', 'bullhorn', CONTENT),
      entry('/admin/ads', '广告位管理', 'bullhorn', CONTENT),
      entry('/admin/articles', '照护百科', 'newspaper', CONTENT),
      entry('/admin/knowledge', '知识库管理', 'book', CONTENT),
      entry('/admin/paid-content', '付费内容管理', 'circle-play', CONTENT),
      entry('/admin/comments', '评论管理', 'comments', CONTENT),
    ],
  },
  {
    key: 'marketing',
    label: '营销推广',
    items: [
      entry('/admin/home-blocks', '首页区域', 'layer-group', CONTENT),
      entry('/admin/activities', '活动管理', 'calendar-check', CONTENT),
      entry('/admin/coupons', '优惠券管理', 'ticket', ['coupon.view', 'coupon.issue']),
    ],
  },
  {
    key: 'finance',
    label: '财务管理',
    items: [
      entry('/admin/finance', '订单结算 · 资金管理', 'money-check-dollar', FINANCE),
      entry('/admin/finance/summary', '财务汇总', 'chart-pie', FINANCE),
      ...under('订单收入类', [
        entry('/admin/finance/clearings', '分账与清分单', 'diagram-project', FINANCE),
        entry('/admin/finance/refunds', '退款审批', 'arrow-rotate-left', FINANCE),
      ]),
      ...under('平台抽佣类', [
        entry('/admin/finance/pricing', '分润与计价', 'percent', FINANCE),
        entry('/admin/city-platform-rates', '城市抽佣率', 'chart-pie', FINANCE, [
          'hq_admin',
          'hq_finance',
        ]),
      ]),
      ...under('人工结算类', [
        entry('/admin/finance/reconcile', '对账差异', 'scale-balanced', FINANCE),
        entry('/admin/finance/statements', '结算单 / 对账单', 'file-invoice-dollar', FINANCE),
        entry('/admin/finance/employee-settlements', '员工结算清单', 'users', FINANCE),
      ]),
      ...under('发票税务类', [
        entry('/admin/finance/invoices', '平台开票', 'file-invoice', FINANCE),
        entry('/admin/finance/input-invoices', '进项发票管理', 'file-import', FINANCE),
        entry('/admin/finance/tax-certificates', '完税凭证', 'stamp', FINANCE),
      ]),
      ...under('资金流水类', [
        entry('/admin/finance/withdrawal-review', '提现审核', 'hand-holding-dollar', FINANCE),
        entry('/admin/finance/records', '资金流水', 'clock-rotate-left', FINANCE),
        entry('/admin/payment', '收款账户配置', 'building-columns', FINANCE, [
          'hq_admin',
          'hq_finance',
        ]),
      ]),
      entry('/admin/finance/franchise-ledger', '加盟商记账与结算', 'book-open', FINANCE),
    ],
  },
  {
    key: 'system',
    label: '系统设置',
    items: [
      entry('/admin/config', '系统与配置', 'gear', ['staff.view']),
      entry('/admin/brand', '品牌与资质', 'id-card', ['staff.view']),
      entry('/admin/search', '搜索管理', 'magnifying-glass', ['staff.view']),
      entry('/admin/support-phones', '城市客服电话', 'phone-volume', ['staff.view']),
      entry(
        '/admin/audit/city-attribution',
        '城市归属体检',
        'stethoscope',
        ['staff.view'],
        ADMIN_ONLY,
      ),
      entry('/admin/pay-channels', '支付/代付设置', 'credit-card', ['pay.config.view'], ADMIN_ONLY),
      entry('/admin/data-cleanup', '数据清理', 'broom', ['staff.view'], ADMIN_ONLY),
    ],
  },
]

/** Whether a page belongs to headquarters' finance. */
export const isFinancePage = (path: string) =>
  NAV_GROUPS.some(({ key, items }) => key === 'finance' && items.some((one) => one.path === path))

const NATIONWIDE = [
  'agreements',
  'ai-config',
  'brand',
  'call-settings',
  'catalog',
  'config',
  'coupons',
  'data-cleanup',
  'dispatch-rules',
  'hk-providers',
  'knowledge',
  'location-settings',
  'ocr-settings',
  'packages',
  'paid-content',
  'pay-channels',
  'search',
].map((name) => `/admin/${name}`)

/**
 * Whether headquarters saves for the whole country on a page. It has no data scope then: what is
 * saved would not keep to it.
 */
export const isNationwidePage = (path: string) => NATIONWIDE.includes(path)

const BRANCH_FINANCE = [
  entry('/branch/finance', '订单结算 · 资金管理', 'money-check-dollar', FINANCE),
  entry('/branch/finance/summary', '财务汇总', 'chart-pie', FINANCE),
  ...under('订单收入类', [
    entry('/branch/refunds', '退款审批', 'arrow-rotate-left', FINANCE),
    entry('/branch/clearings', '分账与清分单', 'diagram-project', FINANCE),
  ]),
  ...under('平台抽佣类', [entry('/branch/finance/pricing', '分润与计价', 'percent', FINANCE)]),
  ...under('人工结算类', [
    entry('/branch/finance/reconcile', '对账差异', 'scale-balanced', FINANCE),
    entry('/branch/finance/statements', '结算单 / 对账单', 'file-invoice-dollar', FINANCE),
    entry('/branch/employee-settlements', '员工结算清单', 'users', FINANCE),
  ]),
  ...under('发票税务类', [
    entry('/branch/finance/invoices', '平台开票', 'file-invoice', FINANCE),
    entry('/branch/finance/input-invoices', '进项发票管理', 'file-import', FINANCE),
    entry('/branch/finance/tax-certificates', '完税凭证', 'stamp', FINANCE),
  ]),
  ...under('资金流水类', [
    entry('/branch/finance/withdrawal-review', '提现审核', 'hand-holding-dollar', FINANCE),
    entry('/branch/finance/records', '资金流水', 'clock-rotate-left', FINANCE),
    entry('/branch/payment', '收款账户配置', 'building-columns', FINANCE, [
      'city_manager',
      'city_finance',
    ]),
  ]),
  entry('/branch/finance/franchise-ledger', '加盟商记账与结算', 'book-open', FINANCE),
]

const NOT_IN_BRANCHES = [
  '/admin/hq-support',
  '/admin/config',
  '/admin/brand',
  '/admin/data-cleanup',
]

/** What headquarters alone finds in a city's console, once it has entered it. */
const HQ_IN_BRANCHES = ['/admin/dispatch-rules']

/** The headquarters' menu as a branch has it: fewer entries, and others' roles. */
export function buildBranchNavGroups(): NavGroup[] {
  const twins = (items: NavItem[]) =>
    items
      .filter(({ path }) => !NOT_IN_BRANCHES.includes(path))
      .map(({ roles, ...item }) => ({
        ...item,
        ...(HQ_IN_BRANCHES.includes(item.path) && { roles: ADMIN_ONLY }),
        path: item.path.replace('/admin/', '/branch/') as Path,
      }))
  return NAV_GROUPS.filter(({ key }) => key !== 'org').map((group) => ({
    ...group,
    items: group.key === 'finance' ? BRANCH_FINANCE : twins(group.items),
  }))
}

export const HOSPITAL_GROUPS: NavGroup[] = [
  {
    key: 'workbench',
    label: '工作台',
    items: [entry('/hospital', '工作台', 'gauge-high', [])],
  },
  {
    key: 'medical-cert',
    label: '医务资质管理',
    items: [
      entry('/hospital/providers', '合作医疗机构管理', 'hospital', ['medical.provider.view']),
      entry('/hospital/staff', '执业医护人员管理', 'user-nurse', ['medical.staff.view']),
      entry('/hospital/certs', '本机构资质', 'certificate', ['medical.cert.review']),
      entry('/hospital/cert-audit', '资质审核日志', 'clock-rotate-left', ['medical.cert.review']),
    ],
  },
  {
    key: 'medical-service',
    label: '商品服务管理',
    items: [
      entry('/hospital/items', '护理商品列表', 'list-check', ['medical.item.view']),
      entry('/hospital/risk-rules', '风险等级配置', 'shield-halved', ['medical.item.edit']),
      entry('/hospital/ltc-catalog', '长护险目录配置', 'clipboard-list', ['medical.item.edit']),
      entry('/hospital/agreements', '服务协议模板管理', 'file-contract', ['medical.item.edit']),
    ],
  },
  {
    key: 'medical-prescribe',
    label: '医嘱&前置评估管理',
    items: [
      entry('/hospital/assessments', '上门评估单管理', 'notes-medical', [
        'medical.assessment.view',
      ]),
      entry('/hospital/prescriptions', '电子医嘱管理', 'file-medical', [
        'medical.prescription.view',
      ]),
      entry('/hospital/patients', '患者档案管理', 'bed', ['medical.record.view']),
    ],
  },
  {
    key: 'medical-orders',
    label: '医疗工单管理',
    items: [
      entry('/hospital/orders', '全部医疗工单', 'clipboard-list', ['medical.order.view']),
      entry('/hospital/dispatch', '待派单工单', 'route', ['medical.order.dispatch']),
      entry('/hospital/order-detail', '医疗工单明细', 'list-ul', ['medical.order.view']),
      entry('/hospital/refunds', '退款&异常工单', 'arrow-rotate-left', [
        'medical.order.view',
        'medical.settlement.view',
      ]),
      entry('/hospital/ltc-ledger', '长护险工单台账', 'book-open', ['medical.order.view']),
    ],
  },
  {
    key: 'medical-records',
    label: '知情协议&留痕档案',
    items: [
      entry('/hospital/consents', '电子知情协议签署记录', 'file-lines', ['medical.record.view']),
      entry('/hospital/records', '服务留痕档案', 'folder-open', ['medical.record.view']),
      entry('/hospital/archive', '档案归档&导出', 'box-archive', ['medical.record.view']),
      entry('/hospital/archive-destroy', '档案销毁申请', 'trash-can', ['medical.record.export']),
    ],
  },
  {
    key: 'medical-risk',
    label: '医务风控&报表',
    items: [
      entry('/hospital/alerts', '风控预警中心', 'triangle-exclamation', ['medical.risk.view']),
      entry('/hospital/quality-ledger', '医务质控台账', 'shield-halved', ['medical.quality.view']),
      entry('/hospital/reports', '业务统计报表', 'chart-column', ['medical.risk.report']),
      entry('/hospital/settlement', '对账结算', 'scale-balanced', ['medical.settlement.view']),
    ],
  },
]
