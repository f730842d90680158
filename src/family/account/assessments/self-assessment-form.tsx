import { View } from 'react-native'
import type { Form, FormErrors } from '@/core/form/use-form'
import { BottomBar } from '@/core/ui/bottom-bar'
import { Button } from '@/core/ui/button'
import { DetailCard } from '@/core/ui/detail-card'
import { Press } from '@/core/ui/press'
import { StatusPill } from '@/core/ui/status-pill'
import { Text, TextInput } from '@/core/ui/text'
import { TextArea } from '@/core/ui/text-area'
import {
  ASSESS_GROUP_META,
  ASSESS_ITEMS,
  disabilityBadgeColors,
  disabilityFullText,
  previewScore,
  SCORE_OPTIONS,
} from '@/domain/assessments/disability'
import type { SelfAssessment } from './assessment-requests'

export const NOT_SCORED: SelfAssessment = { scores: {}, notes: {}, remark: '' }

const countOpen = (scores: SelfAssessment['scores']) =>
  ASSESS_ITEMS.filter(({ key }) => scores[key] === undefined).length

export function assessmentErrors({ scores }: SelfAssessment): FormErrors<SelfAssessment> {
  const open = countOpen(scores)
  return open > 0 ? { scores: `还有 ${open} 项未评分，请完成全部 17 项` } : {}
}

export function SelfAssessmentForm({ form }: { form: Form<SelfAssessment> }) {
  const { scores, notes, remark } = form.values
  return (
    <DetailCard title="失能等级自评表（17 项）">
      <Text className="text-caption text-muted">
        依据《长期护理失能等级评估标准（试行）》；自评结果仅作参考，正式等级以医保部门评估为准，不会直接写入老人档案。
      </Text>
      {ASSESS_GROUP_META.map((group) => (
        <View key={group.key} className="gap-4 pb-2">
          <Text role="heading" className="rounded-lg bg-brand-soft px-3 py-2 font-bold text-brand">
            {group.label}
          </Text>
          {ASSESS_ITEMS.filter((item) => item.group === group.key).map(({ key, label }) => (
            <AssessItemRow
              key={key}
              label={label}
              score={scores[key]}
              note={notes[key] ?? ''}
              onScore={(score) => form.set({ scores: { ...form.latest().scores, [key]: score } })}
              onNote={(note) => form.set({ notes: { ...form.latest().notes, [key]: note } })}
            />
          ))}
        </View>
      ))}
      <TextArea
        label="补充说明"
        placeholder="补充说明（选填，如近期住院情况）"
        value={remark}
        onChangeText={(text) => form.set({ remark: text })}
      />
    </DetailCard>
  )
}

type RowProps = {
  label: string
  score?: number
  note: string
  onScore: (score: number) => void
  onNote: (note: string) => void
}

/**
 * One item with its four scores. They stand in the same two columns at every item, so that the
 * thumb finds them.
 */
function AssessItemRow({ label, score, note, onScore, onNote }: RowProps) {
  return (
    <View className="gap-2">
      <Text className="text-lead font-semibold">{label}</Text>
      <View role="radiogroup" aria-label={label} className="flex-row flex-wrap gap-2">
        {SCORE_OPTIONS.map(({ value, label: text }) => (
          <Press
            key={value}
            role="radio"
            label={`${label}，${text}`}
            aria-checked={value === score}
            onPress={() => onScore(value)}
            className={`grow basis-2/5 justify-center rounded-xl px-3 ${
              value === score ? 'bg-brand' : 'bg-page'
            }`}
          >
            <Text className={value === score ? 'font-semibold text-surface' : ''}>{text}</Text>
          </Press>
        ))}
      </View>
      <TextInput
        aria-label={`${label}的备注`}
        placeholder="备注（选填，如：需两人在旁协助）"
        value={note}
        onChangeText={onNote}
        className="h-11 rounded-xl border border-line px-3"
      />
    </View>
  )
}

type BarProps = { scores: SelfAssessment['scores']; isBusy: boolean; onSubmit: () => void }

/**
 * The total and the button that sends it, in sight while the long form scrolls: it follows every
 * tap.
 */
export function SubmitBar({ scores, isBusy, onSubmit }: BarProps) {
  const open = countOpen(scores)
  const { total, level } = previewScore(scores)
  return (
    <BottomBar className="gap-2.5">
      <View className="flex-row flex-wrap items-center gap-x-3">
        <Text className="text-muted">已评 {ASSESS_ITEMS.length - open}/17 项</Text>
        <Text className="grow font-bold">总分 {total}</Text>
        <StatusPill
          status={{
            text: open ? '待评完' : `参考 ${disabilityFullText(level)}`,
            ...disabilityBadgeColors(open ? null : level),
          }}
        />
      </View>
      <Button
        kind={open ? 'waiting' : 'primary'}
        label={isBusy ? '提交中…' : '提交自评申请'}
        busy={isBusy}
        onPress={onSubmit}
      />
    </BottomBar>
  )
}
