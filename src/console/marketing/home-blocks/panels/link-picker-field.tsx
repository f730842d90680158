import { SelectField } from '@/console/kit'
import type { HomeBlockLink, Id } from '@/domain/home/blocks/home-block'
import type { End } from '../composition'
import type { RefData } from '../home-requests'

const link = (type: string, value: string, label: string): HomeBlockLink => ({ type, value, label })

const FAMILY_PAGES = [
  link('page', 'mall', '商城'),
  link('page', 'orders', '我的订单'),
  link('page', 'coupon', '优惠券'),
  link('page', 'member', '会员中心'),
]

const CAREGIVER_LINKS = [
  link('hall', 'hall', '选单大厅'),
  link('trip', 'current', '进行中行程'),
  link('income', 'income', '收入提现页'),
  link('training', 'training', '考核学堂'),
  link('order_status', 'pending', '我的订单（待服务）'),
  link('order_status', 'serving', '我的订单（服务中）'),
  link('order_status', 'done', '我的订单（已完成）'),
]

const linksTo = (type: string, kind: string, targets: { id: Id; name: string }[] = []) =>
  targets.map(({ id, name }) => link(type, String(id), `${kind}：${name}`))

const optionsOf = (end: End, { categories, packages, products }: RefData) =>
  end === 'caregiver'
    ? CAREGIVER_LINKS
    : [
        ...FAMILY_PAGES,
        ...linksTo('category', '分类', categories),
        ...linksTo('package', '套餐', packages),
        ...linksTo('product', '商品', products),
      ]

const keyOf = ({ type, value }: HomeBlockLink) => `${type} ${value}`

type Props = {
  end: End
  refData: RefData
  label?: string
  /** The target. A text is a route of the app, which stays until another target is picked. */
  value?: HomeBlockLink | string | null
  onChange: (link: HomeBlockLink) => void
}

export function LinkPickerField({ end, refData, label = '跳转目标', value, onChange }: Props) {
  const options = optionsOf(end, refData)
  const isRoute = typeof value === 'string'
  return (
    <SelectField
      label={label}
      placeholder="未设置跳转"
      choices={options.map((option) => ({ key: keyOf(option), label: option.label }))}
      value={value && !isRoute ? keyOf(value) : undefined}
      shown={isRoute ? value : undefined}
      onChange={(key) => onChange(options.find((option) => keyOf(option) === key)!)}
    />
  )
}
