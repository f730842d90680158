import { useId } from 'react'
import { ScrollView, View } from 'react-native'
import { useLeaveQuestion } from '@/core/form/unsaved-input'
import { useForm } from '@/core/form/use-form'
import { QueryView } from '@/core/query/query-view'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { PageNote } from '@/core/ui/page-note'
import { Press } from '@/core/ui/press'
import { Screen } from '@/core/ui/screen'
import { SkeletonCards } from '@/core/ui/state-views'
import { Text } from '@/core/ui/text'
import { PageHeader } from '@/session/page-header'
import { useRequireAuth } from '@/session/use-require-auth'
import { CaregiverScreen } from '../../work/shell/caregiver-screen'
import { useTopOnReselect } from '../use-top-on-reselect'
import { savedWeek, saveWeek } from './schedule-requests'
import { BANDS, isSameWeek, slotsOf, toggled, WEEKDAYS, type Week } from './week'

const NEVER = {
  title: '未勾选任何时段',
  text: '保存后将不再向您自动派单。',
  yes: '仍要保存',
  no: '返回勾选',
}

/** The tab "预约": when the caregiver can serve. */
export function CgScheduleScreen() {
  const { ready } = useRequireAuth('caregiver', '/caregiver-login')
  return ready ? <Schedule /> : <Screen />
}

function Schedule() {
  const page = useTopOnReselect()
  const saved = useScreenQuery(savedWeek(useId()))
  const form = useForm<Week>(saved.data ?? {})
  const save = useAction(saveWeek, {
    // Nothing saved means always, nothing ticked means never: both look the same here.
    confirm: (week) => (slotsOf(week).length === 0 ? NEVER : undefined),
    done: { title: '保存成功', text: '排班已更新，自动派单将按新时段校验' },
    failed: '保存失败',
    onDone: (_, sent) => form.markSaved(sent),
  })
  const isChanged = form.isChanged && !isSameWeek(form.start, form.values)
  useLeaveQuestion(isChanged, '排班尚未保存')
  return (
    <CaregiverScreen>
      <PageHeader isTab title="排班设置" />
      <ScrollView ref={page} contentContainerClassName="gap-3 px-4 pt-1 pb-4">
        <PageNote>自动派单将校验您的排班时段是否覆盖订单预约时段，请如实设置</PageNote>
        <QueryView query={saved} loading={<SkeletonCards count={5} />}>
          {() =>
            WEEKDAYS.map(({ label, weekday }) => (
              <Card key={weekday} className="gap-2">
                <Text role="heading" className="text-lead font-bold">
                  {label}
                </Text>
                <View role="group" aria-label={label} className="flex-row flex-wrap gap-2">
                  {BANDS.map(({ key, name, start, end }) => (
                    <Band
                      key={key}
                      day={label}
                      text={`${name} ${start}-${end}`}
                      isOn={form.values[weekday]?.includes(key) ?? false}
                      onPress={() => form.set({ [weekday]: toggled(form.latest()[weekday], key) })}
                    />
                  ))}
                </View>
              </Card>
            ))
          }
        </QueryView>
      </ScrollView>
      <View className="border-line border-t bg-surface px-4 py-2.5">
        <Button
          label={save.isBusy ? '保存中…' : '保存排班'}
          busy={save.isBusy}
          disabled={!saved.data}
          onPress={() => form.submit(save.run)}
        />
      </View>
    </CaregiverScreen>
  )
}

type BandProps = { day: string; text: string; isOn: boolean; onPress: () => void }

/**
 * One part of a day. Two stand on a line, all of one width, so that the days can be compared at a
 * glance.
 */
function Band({ day, text, isOn, onPress }: BandProps) {
  return (
    <Press
      role="checkbox"
      label={`${day} ${text}`}
      aria-checked={isOn}
      onPress={onPress}
      className={`grow basis-2/5 flex-row items-center justify-center gap-1 rounded-xl border ${
        isOn ? 'border-brand bg-brand' : 'border-edge bg-surface'
      }`}
    >
      {isOn ? <Icon name="check" tone="surface" size={12} /> : null}
      <Text className={isOn ? 'text-surface' : ''}>{text}</Text>
    </Press>
  )
}
