import type { AdminAccount, Grants } from '../admin-account'

export const MODULE_SWITCHES = [
  { key: 'orders', label: '订单调度' },
  { key: 'review', label: '护理员审核' },
  { key: 'quality', label: '质控中心' },
  { key: 'mall', label: '商城管理' },
  { key: 'finance', label: '财务结算' },
] as const

export type Module = (typeof MODULE_SWITCHES)[number]['key']

/** The codes that each switch takes away when it is off. */
export const MODULE_COVERS: Record<Module, RegExp> = {
  orders: /^order\./,
  review: /^review\./,
  quality: /^(qc|quality)\./,
  mall: /^(mall|catalog|package|travel)\./,
  finance: /^finance\./,
}

/** Each group's items, as label and code. Four of them are one permission. */
export const PERMISSION_GROUPS: { label: string; items: Record<string, string> }[] = [
  {
    label: '服务与商品',
    items: {
      服务目录查看: 'catalog.view',
      服务目录定价: 'catalog.price',
      服务目录上下架: 'catalog.publish',
      套餐查看: 'package.view',
      套餐定价: 'package.price',
      套餐上下架: 'package.publish',
      商城查看: 'mall.view',
      商城售价: 'mall.city_price',
      商城上下架: 'mall.publish',
      广告位查看: 'ads.view',
      广告位上下架: 'ads.publish',
    },
  },
  {
    label: '内容与配置',
    items: {
      公告: 'content.publish',
      文章百科: 'content.publish',
      付费内容: 'content.publish',
      评论: 'content.publish',
      优惠券: 'coupon.publish',
      活动: 'activity.publish',
      客服电话: 'support.phone',
      出行费用: 'travel.publish',
      首页区块: 'homeblock.publish',
      消息中心: 'message.publish',
    },
  },
  {
    label: '财务与支付',
    items: { 支付配置查看: 'pay.config.view', 支付配置编辑: 'pay.config.edit' },
  },
]

/** The codes that have a box of their own. What is sent for them is what counts. */
export const ITEM_CODES = PERMISSION_GROUPS.flatMap(({ items }) => Object.values(items))

/** Whether the module of a box is switched off: ticked, the box would grant nothing. */
export const isSwitchedOff = (grants: Grants, code: string) =>
  MODULE_SWITCHES.some(({ key }) => grants[key] === false && MODULE_COVERS[key].test(code))

const keysOf = (module: Module) => [
  module,
  ...ITEM_CODES.filter((code) => MODULE_COVERS[module].test(code)),
]

/** What a module's switch changes: itself, and its boxes, so that one sees what it gives. */
export const switchedModule = (module: Module, isOn: boolean): Grants =>
  Object.fromEntries(keysOf(module).map((key) => [key, isOn]))

/**
 * The switches of an account as they are stored, and the items as they are in effect. Other stored
 * keys ride along.
 */
export const workingCopyOf = (
  { permissions, permissionCodes }: AdminAccount,
  changes?: Grants,
): Grants => ({
  ...permissions,
  ...Object.fromEntries(ITEM_CODES.map((code) => [code, permissionCodes?.[code] === true])),
  ...changes,
})

/** A module that nobody has switched is on for whoever has any of its rights by role. */
export const isSwitchedOn = (
  { permissionCodes }: AdminAccount,
  grants: Grants,
  module: Module,
): boolean =>
  grants[module] ??
  Object.entries(permissionCodes ?? {}).some(
    ([code, isHeld]) => isHeld && MODULE_COVERS[module].test(code),
  )

/** What a press on a module's switch changes. Switched back, the account keeps what it has. */
export function pressedModule(account: AdminAccount, module: Module, isOn: boolean): Grants {
  const saved = workingCopyOf(account)
  if (isOn !== isSwitchedOn(account, saved, module)) return switchedModule(module, isOn)
  return Object.fromEntries(keysOf(module).map((key) => [key, saved[key]]))
}

export const holdsAll = ({ role }: AdminAccount) => role === 'hq_admin'

export const isEditable = ({ register_status }: AdminAccount) => register_status === 'approved'
