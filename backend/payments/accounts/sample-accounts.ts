import { DAY } from '../../core/clock'
import { ownerIn } from '../../core/orgs'
import type { Area } from '../../core/platform'
import { type CollectionAccount, collectionAccounts, defaultSwitches } from './account-record'
import { keepConfirmation, keepVersion } from './evidence'

const COMPANY = { companyName: '成都晴禾乐居养老服务有限公司', legalPersonName: '何静' }
const REGISTERED = { ...COMPANY, creditCode: '91510104MA6C8QH21X' }
const ID_CARD = '510199197803120026'

type Sample = Pick<CollectionAccount, 'type' | 'label' | 'details' | 'city_id'> & { isOff?: true }

/** The first is the default. */
const SAMPLES: Sample[] = [
  {
    type: 'corporate',
    label: '晴禾乐居基本户',
    details: {
      ...REGISTERED,
      bankName: '中国工商银行成都锦江支行',
      accountNo: '4402208009100012345',
      bankLinkNo: '102651020806',
      legalPersonIdCard: ID_CARD,
    },
  },
  { type: 'wecom', label: '晴禾乐居微信收款', details: { ...COMPANY, accountNo: '1688001234' } },
  {
    type: 'alipay',
    label: '晴禾乐居企业支付宝',
    details: { ...COMPANY, accountNo: 'finance@qinghe.example' },
  },
  {
    type: 'corporate',
    label: '筹备期一般户',
    isOff: true,
    details: {
      ...REGISTERED,
      bankName: '中国建设银行成都春熙路支行',
      accountNo: '5105014263080000678',
      legalPersonIdCard: ID_CARD,
    },
  },
  {
    type: 'bank',
    label: '早期结算账户',
    details: { bankName: '招商银行成都分行', accountNo: '128906543210901' },
  },
  {
    type: 'corporate',
    label: '重庆分公司对公账户',
    city_id: 2,
    details: {
      companyName: '重庆渝禾养老服务有限公司',
      creditCode: '91500103MA5U7YH35K',
      bankName: '中国农业银行重庆渝中支行',
      accountNo: '31010101040023456',
      legalPersonName: '唐渝',
      legalPersonIdCard: '500199198206150017',
    },
  },
]

export const sampleCollectionAccounts: Area = {
  name: 'sample-payment-accounts',
  seedsAfter: ['organisation'],
  seed(db, { now, secrets }) {
    const signatureKey = '/sample/signature.svg'
    for (const [at, { isOff, details, ...sample }] of SAMPLES.entries()) {
      const { legalPersonIdCard: idCard } = details
      const account = db(collectionAccounts).insert({
        ...sample,
        ...ownerIn(db, sample.city_id),
        status: 'active',
        is_default: at === 0,
        details: { ...details, legalPersonIdCard: idCard && secrets.lock(idCard) },
      })
      const operator_name = sample.city_id ? '唐渝' : '何静'
      const witness = { db, secrets, now: now - 400 * DAY, operator_name, ip_address: '192.0.2.18' }
      keepConfirmation(witness, account, { action: 'create', signatureKey })
      keepVersion(witness, account)
      if (account.is_default) db(defaultSwitches).insert({ account_id: account.id, since: 0 })
      if (!isOff) continue
      const disabled = db(collectionAccounts).update(account.id, { status: 'inactive' })
      const later = { ...witness, now: now - 90 * DAY }
      keepConfirmation(later, disabled, { action: 'disable', signatureKey })
      keepVersion(later, disabled, account)
    }
  },
}
