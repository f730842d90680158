import { View } from 'react-native'
import type { Form } from '@/core/form/use-form'
import { MOST_REVIEW_CHARACTERS } from '@/core/limits'
import { Card } from '@/core/ui/card'
import { Text } from '@/core/ui/text'
import { TextArea } from '@/core/ui/text-area'
import { PLATFORM_SCORES, platformStar, type ReviewDraft } from './review-rules'
import { StarRow } from './star-row'

export function PlatformCard({ form }: { form: Form<ReviewDraft> }) {
  const { scores } = form.values
  return (
    <Card className="gap-4">
      <Text role="heading" className="text-lead font-bold">
        平台服务评价
      </Text>
      {PLATFORM_SCORES.map(({ key, label }) => (
        <ScoreRow
          key={key}
          label={label}
          value={scores[key]}
          onChange={(star) => form.set({ scores: { ...scores, [key]: star } })}
        />
      ))}
      <ScoreRow
        label="综合星级（自动/可调）"
        value={platformStar(form.values)}
        onChange={(star) => form.set({ ownPlatformStar: star })}
      />
      <TextArea
        label="对平台的意见"
        placeholder="对平台服务的意见与建议（选填）"
        maxLength={MOST_REVIEW_CHARACTERS}
        {...form.text('platformContent')}
      />
    </Card>
  )
}

type ScoreProps = { label: string; value: number; onChange: (star: number) => void }

function ScoreRow({ label, ...stars }: ScoreProps) {
  return (
    <View className="-mr-2.5 flex-row flex-wrap items-center justify-between">
      <Text>{label}</Text>
      <View className="ml-auto">
        <StarRow label={label} size={26} {...stars} />
      </View>
    </View>
  )
}
