import { useState } from 'react'
import { View } from 'react-native'
import {
  availableTimeSlotsForDate,
  nextDays,
  RESCHEDULE_MIN_AHEAD_HOURS,
} from '@/core/status/time-slots'
import { safeToast } from '@/core/toast/toast'
import { Chips } from '@/core/ui/chips'
import { FormPart, FormSheet } from '@/core/ui/form-sheet'
import { Text } from '@/core/ui/text'
import { TextArea } from '@/core/ui/text-area'
import { reschedule } from './action-requests'
import { isSlotOf, isTooSoon, rescheduleBody, type Visit, visitOf } from './action-rules'
import type { SheetProps } from './use-order-actions'

export function RescheduleSheet({ order, isSending, ask, onClose }: SheetProps) {
  const [visit, setVisit] = useState(() => visitOf(order))
  const change = (changes: Partial<Visit>) => setVisit((old) => ({ ...old, ...changes }))
  const { scheduledDate: date, scheduledTime: time, elderCondition, tools } = visit
  const slots = availableTimeSlotsForDate(date)

  function submit() {
    if (!date || !time) return safeToast('info', '请先选择预约日期和时段')
    if (isTooSoon(visit)) {
      const text = `新的预约时间需在 ${RESCHEDULE_MIN_AHEAD_HOURS} 小时之后`
      return safeToast('error', '改期失败', text)
    }
    ask(() => reschedule(order.id, rescheduleBody(visit)), {
      done: ['改期成功', '新的预约时间已生效，相关护理员将收到同步通知'],
      failed: '改期失败',
      inToast: true,
    })
  }

  return (
    <FormSheet
      title="订单改期"
      isChanged={JSON.stringify(visit) !== JSON.stringify(visitOf(order))}
      submit={{
        label: '确认改期',
        busy: isSending,
        kind: date && time && isSlotOf(date, time) ? 'primary' : 'waiting',
        onPress: submit,
      }}
      onClose={onClose}
    >
      <FormPart title="新的预约日期">
        <Chips
          label="新的预约日期"
          choices={nextDays(7).map((day) => ({
            key: day.date,
            label: `${day.weekday} ${day.label}`,
          }))}
          value={date}
          onChange={(day) =>
            change({ scheduledDate: day, scheduledTime: isSlotOf(day, time) ? time : '' })
          }
        />
      </FormPart>
      <FormPart title="新的时段">
        <Chips
          label="新的时段"
          choices={slots.map((slot) => ({ key: slot as string, label: slot }))}
          value={time}
          onChange={(slot) => change({ scheduledTime: slot })}
        />
        {slots.length === 0 ? (
          <Text className="text-warning">今日已无可预约时段，请选择其他日期</Text>
        ) : null}
      </FormPart>
      <FormPart title="身体状况备注（可同步修改）">
        <TextArea
          label="身体状况备注"
          placeholder="老人身体状况描述，将同步给上门护理员"
          value={elderCondition}
          onChangeText={(text) => change({ elderCondition: text })}
        />
      </FormPart>
      {tools.length > 0 ? (
        <FormPart title="配套工具自备状态（可同步修改）">
          <Text className="text-caption text-muted">修改后护理员端将同步看到最新携带清单</Text>
          {tools.map(({ name, selfProvided }, at) => (
            <View key={at} className="rounded-xl bg-page px-3 pt-2">
              <Text>{name}</Text>
              <Chips
                label={name}
                choices={BROUGHT_BY}
                value={selfProvided ? 'family' : 'caregiver'}
                onChange={(by) =>
                  change({
                    tools: tools.with(at, { name, selfProvided: by === 'family' }),
                  })
                }
              />
            </View>
          ))}
        </FormPart>
      ) : null}
    </FormSheet>
  )
}

const BROUGHT_BY = [
  { key: 'family', label: '本人自备' },
  { key: 'caregiver', label: '需护理员携带' },
] as const
