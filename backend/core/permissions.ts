import { ITEM_CODES, MODULE_COVERS } from '@/console/accounts/matrix/matrix-rules'
import { type Account, accounts } from './accounts'
import { regions } from './regions'
import type { Db } from './store'

/** Permission codes and module switches, each on or off. */
export type Grants = Record<string, boolean>

const words = (text: string) => text.split(' ')

export const granted = (codes: string | readonly string[]): Grants =>
  Object.fromEntries((typeof codes === 'string' ? words(codes) : codes).map((code) => [code, true]))

const OPS =
  'order.view order.dispatch review.view review.approve mall.view mall.edit mall.city_price ' +
  'content.view content.publish coupon.view coupon.issue staff.view user.view'
const SETTLING = 'finance.view finance.withdraw_approve finance.refund_approve finance.settle'
const FINANCE = `${SETTLING} finance.balance_adjust pay.config.view pay.config.edit`
const QUALITY = 'quality.view qc.view qc.handle'
const MEDICAL =
  'medical.item.view medical.item.edit medical.order.view medical.quality.view ' +
  'medical.finance.view medical.grant'
const MANAGER = `${OPS} ${SETTLING} ${QUALITY} ${MEDICAL} staff.manage staff.grant cs.chat`
const HOSPITAL =
  'medical.provider.view medical.staff.view medical.cert.review medical.item.view ' +
  'medical.item.edit medical.assessment.view medical.prescription.view medical.record.view ' +
  'medical.record.export medical.order.view medical.order.dispatch medical.settlement.view ' +
  'medical.risk.view medical.quality.view medical.risk.report'
const HOSPITAL_EDITS =
  'medical.provider.edit medical.staff.edit medical.prescription.review medical.assessment.edit'

/** What the presets of a city's staff name, and so all that its master may hand out. */
export const STAFF_CODES = new Set(words(`${MANAGER} ${FINANCE} ${HOSPITAL} ${HOSPITAL_EDITS}`))

const ALL_CODES = [...STAFF_CODES, 'finance.payout', 'finance.owner_approve', 'cs.hq_manage']

const ROLE_CODES = new Map(
  Object.entries({
    super_admin: ALL_CODES.join(' '),
    hq_admin: ALL_CODES.join(' '),
    hq_finance: `order.view ${FINANCE}`,
    cashier: 'finance.view finance.payout',
    hq_ops: OPS,
    hq_qc: `order.view ${QUALITY}`,
    hq_cs: 'cs.chat cs.hq_manage',
    hq_medical: MEDICAL,
    city_manager: MANAGER,
    city_ops: OPS,
    city_finance: FINANCE,
    city_qc: QUALITY,
    city_cs: `${QUALITY} cs.chat`,
    city_medical: MEDICAL,
    hospital: HOSPITAL,
    hospital_admin: HOSPITAL,
    hospital_nurse: 'medical.order.view medical.order.dispatch medical.record.view',
  }),
)

export const defaultsOf = (role = '') => granted(ROLE_CODES.get(role) ?? [])

/** Switched on, a module `grants` its everyday codes; switched off, it takes all that it `covers`. */
const MODULES = {
  orders: { grants: 'order.view order.dispatch', covers: MODULE_COVERS.orders },
  review: { grants: 'review.view review.approve', covers: MODULE_COVERS.review },
  quality: { grants: QUALITY, covers: MODULE_COVERS.quality },
  mall: { grants: 'mall.view mall.edit mall.city_price', covers: MODULE_COVERS.mall },
  finance: { grants: SETTLING, covers: MODULE_COVERS.finance },
}

export const ALL_MODULES = granted(Object.keys(MODULES))

/**
 * The codes of the matrix that no screen tests, with the codes that open their screen: until one is
 * stored, it follows those. The requests that it stands for name it as `unlessWithdrawn`.
 */
const FOLLOWERS = {
  'catalog.view': 'mall.edit mall.view',
  'catalog.price': 'mall.edit mall.view',
  'catalog.publish': 'mall.edit mall.view',
  'package.view': 'mall.edit mall.view',
  'package.price': 'mall.edit mall.view',
  'package.publish': 'mall.edit mall.view',
  'mall.publish': 'mall.view mall.edit mall.city_price',
  'travel.publish': 'mall.city_price',
  'ads.view': 'content.publish',
  'ads.publish': 'content.publish',
  'activity.publish': 'content.publish',
  'homeblock.publish': 'content.publish',
  'coupon.publish': 'coupon.view coupon.issue',
  'support.phone': 'staff.view',
  // Its screen is open to all.
  'message.publish': '',
}

/** All that can be stored. */
export const GRANT_KEYS = new Set([...ALL_CODES, ...Object.keys({ ...MODULES, ...FOLLOWERS })])

const MASTER_CODES = new Set(words(MANAGER))

/** `mall.edit` has no box: whoever may neither price nor publish anything there edits nothing. */
const MALL_WRITES = words(
  'catalog.price catalog.publish package.price package.publish mall.city_price mall.publish',
)

/** Whether an account is one of a city's staff, whom its master keeps. */
export const isStaff = ({ profile }: Account) => profile.accountType === 'region_staff'

/**
 * What is stored of an account's rights. What headquarters has taken from a city's master, it has
 * taken from his staff as well.
 */
export function grantsInForce(db: Db, account: Account): Grants {
  const { permissions = {}, regionId } = account
  return { ...permissions, ...(isStaff(account) && regionId && withheldIn(db, regionId)) }
}

/**
 * What headquarters has taken from an instance, each as false. It stays taken when the master
 * changes.
 */
export function withheldIn(db: Db, regionId: number): Grants {
  const taken = db(regions).get(regionId)?.withheld ?? takenFrom(lastMasterOf(db, regionId))
  return Object.fromEntries(taken.map((key) => [key, false]))
}

/** Keeps with an instance what is taken just now from this account, if it is the master there. */
export function keepWithheld(db: Db, account: Account) {
  const { id, regionId } = account
  if (regionId && lastMasterOf(db, regionId)?.id === id) {
    db(regions).update(regionId, { withheld: takenFrom(account) })
  }
}

const takenFrom = (master?: Account) =>
  master ? [...GRANT_KEYS].filter((key) => isTakenFrom(master, key)) : []

/**
 * Whether headquarters has taken this code from a master. A code that no master has by his role is
 * not taken: the matrix stores it as false with each save, and his staff may hold it.
 */
export const isTakenFrom = ({ permissions = {} }: Account, code: string) =>
  isModuleOff(permissions, code) ||
  (permissions[code] === false && (MASTER_CODES.has(code) || code in MODULES || code in FOLLOWERS))

/** The codes that a console account holds just now. They are worked out at each request. */
export function permissionsOf(db: Db, account: Account): Grants {
  const { profile, regionId } = account
  if (regionId && db(regions).get(regionId)?.archivedAt) return {}
  const stored = grantsInForce(db, account)
  const held = isStaff(account) ? {} : defaultsOf(profile.adminRole)
  const withdrawn: RegExp[] = []
  for (const [key, { grants, covers }] of Object.entries(MODULES)) {
    if (stored[key] === false) withdrawn.push(covers)
    else if (stored[key]) Object.assign(held, granted(grants))
  }
  Object.assign(held, stored)
  if (MALL_WRITES.every((code) => stored[code] === false)) held['mall.edit'] = false
  for (const [code, leaders] of Object.entries(FOLLOWERS)) {
    held[code] ??= !leaders || words(leaders).some((leader) => held[leader])
  }
  const holds = (code: string) =>
    held[code] && !(code in MODULES) && !withdrawn.some((covers) => covers.test(code))
  return granted(Object.keys(held).filter(holds))
}

/**
 * Whether headquarters has taken this code from the account: unticked it, or switched its module
 * off.
 */
export const isWithdrawn = ({ permissions = {} }: Account, code: string) =>
  permissions[code] === false || isModuleOff(permissions, code)

const isModuleOff = (stored: Grants, code: string) =>
  Object.entries(MODULES).some(([key, { covers }]) => stored[key] === false && covers.test(code))

/**
 * What to store when `sent` replaces the grants of an account. A module that is switched on gives its
 * codes: those without a box that were off until now, by a preset or with the module, follow from it
 * again.
 */
export function withOpenedModules(db: Db, account: Account, sent: Grants): Grants {
  const held = permissionsOf(db, account)
  const opened = Object.entries(MODULES).filter(([key]) => sent[key] && !account.permissions?.[key])
  const follows = (code: string) =>
    !ITEM_CODES.includes(code) &&
    !sent[code] &&
    !held[code] &&
    opened.some(([, { covers }]) => covers.test(code))
  return Object.fromEntries(Object.entries(sent).filter(([code]) => !follows(code)))
}

const isMaster = ({ profile }: Account) => profile.accountType === 'region_master'

/** Who is in charge of an instance. One who was dismissed leaves the place to the next. */
export const masterOf = (db: Db, regionId: number) =>
  db(accounts).find({ regionId }, (one) => isMaster(one) && !one.isDisabled)

/**
 * The city's master account. A dismissed one stands for the city's rights until there is a
 * successor.
 */
const lastMasterOf = (db: Db, regionId: number) =>
  masterOf(db, regionId) ?? db(accounts).last({ regionId }, isMaster)
