import type { ReactNode } from 'react'
import { View } from 'react-native'
import { allOf, QueryView } from '@/core/query/query-view'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Card } from '@/core/ui/card'
import { Chips, ToggleChips } from '@/core/ui/chips'
import { Skeleton } from '@/core/ui/state-views'
import { Text, TextInput } from '@/core/ui/text'
import { caregiverMe } from '../caregiver-me'
import { areaOptions } from './listen-requests'
import {
  LISTEN_DAILY_LIMIT_OPTIONS,
  LISTEN_DISTANCE_OPTIONS,
  LISTEN_ORDER_TYPES,
  LISTEN_TIME_SLOTS,
  type ListenForm,
  toggled,
} from './listen-rules'

type Props = { form: ListenForm; onChange: (part: Partial<ListenForm>) => void }

export function RuleCards({ form, onChange }: Props) {
  const areas = useAreaOptions()
  return (
    <>
      <SeveralCard
        title="接单类型"
        choices={LISTEN_ORDER_TYPES}
        values={form.orderTypes}
        onChange={(orderTypes) => onChange({ orderTypes })}
      />
      <SeveralCard
        title="接单时段"
        choices={LISTEN_TIME_SLOTS}
        values={form.timeSlots}
        onChange={(timeSlots) => onChange({ timeSlots })}
      />
      <LimitCard
        title="最远接单距离"
        unit="km"
        options={LISTEN_DISTANCE_OPTIONS}
        value={form.maxDistanceKm}
        onChange={(maxDistanceKm) => onChange({ maxDistanceKm })}
      />
      <LimitCard
        title="每日接单上限"
        unit="单"
        options={LISTEN_DAILY_LIMIT_OPTIONS}
        value={form.dailyLimit}
        onChange={(dailyLimit) => onChange({ dailyLimit })}
      />
      <RuleCard title="单笔最低金额" hint="留空＝不限">
        <TextInput
          aria-label="单笔最低金额"
          placeholder="留空表示不限"
          inputMode="decimal"
          value={form.minAmount}
          onChangeText={(minAmount) => onChange({ minAmount })}
          className="h-12 rounded-xl border border-edge px-3"
        />
        <Text className="text-caption text-muted">仅接单笔金额不低于该数值的工单（单位：元）</Text>
      </RuleCard>
      <SeveralCard
        title="指定服务片区"
        choices={areas.data?.options ?? []}
        values={form.areas}
        onChange={(chosen) => onChange({ areas: chosen })}
        empty={
          <QueryView inline query={areas} loading={<Skeleton className="h-12 w-full" />}>
            {() => (
              <View className="h-12 items-center justify-center rounded-xl bg-page">
                <Text className="text-muted">暂无可选片区</Text>
              </View>
            )}
          </QueryView>
        }
      />
    </>
  )
}

/**
 * The areas to choose from. The other rules can be set while they are on their way, and when they
 * never come.
 */
function useAreaOptions() {
  const me = useScreenQuery(caregiverMe())
  const options = useScreenQuery(areaOptions(me.data?.city_id))
  return allOf({ me, options })
}

type SeveralProps<Key> = {
  title: string
  choices: { key: Key; label: string }[]
  values: Key[]
  onChange: (values: Key[]) => void
  /** Stands in place of the choices while there is nothing to choose. */
  empty?: ReactNode
}

function SeveralCard<Key extends string | number>(props: SeveralProps<Key>) {
  const { title, choices, values, onChange, empty } = props
  return (
    <RuleCard title={title} hint="不选＝不限">
      {choices.length === 0 ? (
        empty
      ) : (
        <ToggleChips
          label={title}
          choices={choices}
          values={values}
          onToggle={(key) => onChange(toggled(values, key))}
        />
      )}
    </RuleCard>
  )
}

type LimitProps = {
  title: string
  unit: string
  options: (number | null)[]
  value: number | null
  onChange: (limit: number | null) => void
}

function LimitCard({ title, unit, options, value, onChange }: LimitProps) {
  const choices = options.map((limit) => ({
    key: limit ?? Number.POSITIVE_INFINITY,
    label: limit === null ? '不限' : `${limit} ${unit}`,
  }))
  return (
    <RuleCard title={title}>
      <Chips
        label={title}
        choices={choices}
        value={value ?? Number.POSITIVE_INFINITY}
        onChange={(limit) => onChange(Number.isFinite(limit) ? limit : null)}
      />
    </RuleCard>
  )
}

type CardProps = { title: string; hint?: string; children: ReactNode }

function RuleCard({ title, hint, children }: CardProps) {
  return (
    <Card className="gap-2">
      <View className="flex-row items-center justify-between">
        <Text role="heading" className="text-lead font-bold">
          {title}
        </Text>
        {hint ? <Text className="text-caption text-muted">{hint}</Text> : null}
      </View>
      {children}
    </Card>
  )
}
