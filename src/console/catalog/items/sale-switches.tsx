import { Line, Toggle } from '@/console/kit'
import { showActions } from '@/core/dialogs/dialog-bus'
import { useAction } from '@/core/query/use-action'
import { toggleCityEnabled, toggleItemStatus } from '../catalog-requests'
import type { CityItemRow, ItemRow } from '../catalog-types'
import { isOnSaleAtHq } from './item-row'

/** An activity's guests get their money back: that is not undone by switching it on again. */
const callsOff = ({ name, biz_form }: ItemRow, isOn: boolean) =>
  isOn && biz_form === 'activity'
    ? ({
        title: '下架活动',
        text: `「${name}」下架后，尚未开始的报名将全部取消并退款，家属和护理员会收到通知。`,
        yes: '确认下架',
        danger: true,
      } as const)
    : undefined

export function HqSwitch({ row }: { row: ItemRow }) {
  const isOn = row.status === 'on'
  const toggle = useAction(toggleItemStatus, {
    confirm: () => callsOff(row, isOn),
    failed: { title: '操作失败', otherwise: '仅总部可操作' },
  })

  function onChange() {
    if (isOn || row.city_count !== 0) return void toggle.run(row)
    showActions(
      '尚未覆盖任何城市',
      `「${row.name}」还未授权任何开通城市，仅上架后用户端仍不可见。\n` +
        '请在「编辑」表单的授权城市中选择城市，或通过「区域定价」逐城定价后再上架。',
      [{ text: '知道了' }],
    )
  }

  const text = isOn ? '上架中' : '已下架'
  return <Toggle label={`上架 ${row.name}`} text={text} value={isOn} onChange={onChange} />
}

export function CitySwitch({ row }: { row: CityItemRow }) {
  const toggle = useAction(toggleCityEnabled, {
    confirm: () => callsOff(row, !!row.city_enabled),
    failed: '操作失败',
  })
  const text = row.city_enabled ? '本城在售中' : '本城已下架'
  if (!isOnSaleAtHq(row)) {
    return (
      <>
        <Line tone="muted">{text}</Line>
        <Line quiet>总部已下架，本城不可上架</Line>
      </>
    )
  }
  return (
    <Toggle
      label={`本城上架 ${row.name}`}
      text={text}
      value={!!row.city_enabled}
      onChange={() => toggle.run(row)}
    />
  )
}
