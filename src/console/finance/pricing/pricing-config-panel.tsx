import type { ReactNode } from 'react'
import { View } from 'react-native'
import {
  FieldRow,
  Input,
  Line,
  Loaded,
  NumberRow,
  PanelShell,
  savedTexts,
  Toggle,
} from '@/console/kit'
import { useForm } from '@/core/form/use-form'
import { allOf } from '@/core/query/query-view'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { formOfPricing, NUMBER_LABELS, type PricingForm, pricingBody } from './pricing-form'
import { pricingConfig, pricingOptions, savePricingConfig } from './pricing-requests'
import type { PricingConfig } from './pricing-types'
import { NumbersById } from './rule-fields'
import { saveIfValid, type Typed } from './typed-rules'

export function PricingConfigPanel({ isHq }: { isHq: boolean }) {
  const query = allOf({
    config: useScreenQuery(pricingConfig),
    options: useScreenQuery(pricingOptions),
  })
  const form = useForm(formOfPricing(query.data?.config))
  const save = useAction(
    ({ values, body }: Typed<PricingForm, PricingConfig>) =>
      savePricingConfig(body, values.version),
    {
      ...savedTexts('动态定价规则已更新，新订单即时生效'),
      onDone: (_, { values }) => form.markSaved(values),
    },
  )
  const options = query.data?.options

  const number = (name: keyof typeof NUMBER_LABELS) => (
    <NumberRow label={NUMBER_LABELS[name]} editable={isHq} {...form.text(name)} />
  )
  const time = (name: 'nightStart' | 'nightEnd', label: string) => (
    <View className="w-28">
      <Input label={label} placeholder="HH:mm" editable={isHq} {...form.text(name)} />
    </View>
  )
  return (
    <PanelShell
      icon="sliders"
      title="动态定价规则"
      desc="夜间加价、节假日加价、超时计费（起步时长+阶梯单价）与耗材费上限（分类），每项可独立开关"
      form={form}
      editable={isHq}
      saving={save.isBusy}
      onSave={
        options && (() => saveIfValid(form, (values) => pricingBody(values, options), save.run))
      }
    >
      <Loaded query={query}>
        {({ options: { categories } }) => (
          <>
            <Rule label="夜间加价" editable={isHq} {...form.choice('nightEnabled')}>
              <FieldRow label="夜间加价时段">
                {time('nightStart', '夜间加价开始时间')}
                <Line>至</Line>
                {time('nightEnd', '夜间加价结束时间')}
              </FieldRow>
              {number('nightAmount')}
            </Rule>
            <Rule label="节假日加价" editable={isHq} {...form.choice('holidayEnabled')}>
              {number('holidaySurcharge')}
            </Rule>
            <Rule
              label="超时计费（起步时长+阶梯单价）"
              editable={isHq}
              {...form.choice('overTimeEnabled')}
            >
              {number('overTimeFirstMinutes')}
              {number('overTimeFirstPrice')}
              {number('overTimeStepMinutes')}
              {number('overTimeStepPrice')}
            </Rule>
            <Rule label="耗材费上限（分类）" editable={isHq} {...form.choice('materialCapEnabled')}>
              {number('materialFeeCap')}
              <Line quiet>分类耗材费上限（元，留空沿用全局）</Line>
              <NumbersById
                options={categories}
                unit="元"
                editable={isHq}
                {...form.choice('categoryCaps')}
              />
            </Rule>
          </>
        )}
      </Loaded>
    </PanelShell>
  )
}

type RuleProps = {
  label: string
  value: boolean
  onChange: (isOn: boolean) => void
  editable: boolean
  children: ReactNode
}

/** A switch, and while it is on the fields of its rule. */
function Rule({ label, value, onChange, editable, children }: RuleProps) {
  return (
    <View className="gap-2 border-t border-line pt-3">
      <FieldRow strong label={label}>
        <Toggle label={label} value={value} onChange={onChange} disabled={!editable} />
      </FieldRow>
      {value ? children : null}
    </View>
  )
}
