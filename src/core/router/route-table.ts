/**
 * Every path of both apps and of the consoles. `npm test` compares this table with the files of
 * src/app: a path can neither be lost nor appear by accident.
 */
const SCREENS = {
  '': `
    about auth-callback branch-register caregiver-app caregiver-login caregiver-quick-login
    face-fail family-login family-quick-login forgot-password liveness review-edit scan-login
  `,
  '(family)': `
    cart index mall notifications orders profile
  `,
  '(caregiver)': `
    appointments dispatch earnings hall me
  `,
  family: `
    activity addresses archive article article-list assessments benefits bind-phone booking
    care-plan-detail care-plan-sign care-plans cart category change-phone chat complaints
    consult contracts coupons elders favorites help history hk-block hk-booking hk-item
    hk-profile hk-staff hk-staff-detail home housekeeping invoices mall mall-addresses
    mall-checkout mall-order-detail mall-orders mall-product map member my-profiles
    notifications order-center order-chat order-detail order-pay orders package packages
    pay-contract pay-methods pay-result profile-edit reviews search security service-support
    services settings subscription support verify video-content video-list
  `,
  caregiver: `
    agreements behavior-score bind-phone care-plans certs change-phone chat exams face-verify
    grab-hall home insurance learning listen-rules liveness-recheck map notifications onboarding
    order-chat order-execute orders payout profile profile-edit qualifications review schedule
    security service-support settings study-course study-exam support verify verify-wizard
    wallet work
  `,
  orders: `
    [id]
  `,
  admin: `
    accounts activities ads agreements ai-chat-detail ai-config ai-workbench announcements
    appearance articles assessments audit/city-attribution brand call-recordings call-settings
    care-plans caregivers caregivers/[id] catalog cities-status city-platform-rates
    comment-management comments config coupons dashboard data-cleanup data-hub dispatch-rules
    elders finance finance/clearings finance/employee-settlements finance/franchise-ledger
    finance/input-invoices finance/invoices finance/pricing finance/reconcile finance/records
    finance/refunds finance/statements finance/summary finance/tax-certificates
    finance/withdrawal-review hk-providers hk-staff home-blocks hq-support index knowledge
    location-settings mall message-center ocr-settings order-cancel-requests order-detail orders
    packages paid-content pay-channels payment quality region-demo region-overview
    region-overview/[id] regions regions/org-tree review reviews search statistics support
    support-phones travel-fees users users/[id]
  `,
  branch: `
    accounts activities ads agreements ai-workbench announcements appearance articles
    assessments audit/city-attribution brand call-recordings care-plans caregivers
    caregivers/[id] catalog clearings comments config coupons dashboard data-hub dispatch-rules
    elders employee-settlements finance finance/franchise-ledger finance/input-invoices
    finance/invoices finance/pricing finance/reconcile finance/records finance/statements
    finance/summary finance/tax-certificates finance/withdrawal-review hk-providers hk-staff
    home-blocks index knowledge mall message-center order-cancel-requests order-detail orders
    packages paid-content pay-channels payment payment-accounts platform-rate quality refunds
    regions regions/org-tree review reviews search statistics support support-phones travel-fees
    users
  `,
  hospital: `
    agreements alerts archive archive-destroy assessments cert-audit certs consents dispatch
    index items ltc-catalog ltc-ledger order-detail orders patients prescriptions providers
    quality quality-ledger records refunds reports risk-rules settlement staff
  `,
} as const

type Words<Text, Found = never> = Text extends `${infer Word}${' '}${infer Rest}`
  ? Words<Rest, Found | (Word extends `${infer Last}\n` ? Last : Word)>
  : Exclude<Found, ''>

type Under<Folder extends string> = Folder extends '' | `(${string})` ? '' : `/${Folder}`

type PathOf<Folder extends string, Name> = Name extends 'index'
  ? Under<Folder>
  : Name extends `${infer Before}[id]`
    ? `${Under<Folder>}/${Before}${string}`
    : `${Under<Folder>}/${Name & string}`

type Folder = keyof typeof SCREENS
type ScreenPath =
  '/' | Exclude<{ [F in Folder]: PathOf<F, Words<(typeof SCREENS)[F]>> }[Folder], ''>

/** Where navigation can lead. A text from outside becomes one through `asPath`. */
export type Path = ScreenPath | `${ScreenPath}?${string}`

const LAYOUTS = [
  '_layout',
  '(family)/_layout',
  '(caregiver)/_layout',
  'admin/_layout',
  'branch/_layout',
  'hospital/_layout',
]

export const ROUTES = [
  ...LAYOUTS,
  '+not-found',
  ...Object.entries(SCREENS).flatMap(([folder, names]) =>
    names
      .trim()
      .split(/\s+/)
      .map((name) => (folder ? `${folder}/${name}` : name)),
  ),
]

/** Branch paths with a screen of their own; every other one shows an admin path's screen. */
const OWN_BRANCH_SCREENS = ['accounts', 'payment', 'payment-accounts', 'platform-rate', '_layout']

const SAME_SCREEN: Record<string, string> = {
  'family/cart': '(family)/cart',
  'family/mall': '(family)/mall',
  'family/notifications': '(family)/notifications',
  'family/orders': '(family)/orders',
  'family/order-chat': 'caregiver/order-chat',
  'orders/[id]': 'family/order-detail',
  'branch/clearings': 'admin/finance/clearings',
  'branch/employee-settlements': 'admin/finance/employee-settlements',
  'branch/refunds': 'admin/finance/refunds',
}

/** The route whose screen this route shows as well, or nothing. */
export function sameScreenAs(route: string) {
  const named = SAME_SCREEN[route]
  if (named) return named
  const [folder, ...rest] = route.split('/')
  const name = rest.join('/')
  return folder === 'branch' && !OWN_BRANCH_SCREENS.includes(name) ? `admin/${name}` : undefined
}
