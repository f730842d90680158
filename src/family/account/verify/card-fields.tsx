import { Card } from '@/core/ui/card'
import { GenderField, IdCardField } from '@/identity/id-card/id-card-field'
import { RecognitionBanner } from '@/identity/id-card/recognition-banner'
import type { IdCardForm } from '@/identity/id-card/use-id-card-form'

/** What was read from the ID card, to be checked and corrected. */
export function CardFields({ card }: { card: IdCardForm }) {
  const { field, regionLabel, age } = card
  return (
    <Card className="gap-4">
      <RecognitionBanner recognition={card.recognition} onRetry={card.retry} />
      <IdCardField
        {...field('name')}
        label="真实姓名"
        required
        placeholder="请输入真实姓名"
        maxLength={20}
      />
      <IdCardField
        {...field('idNumber')}
        label="身份证号"
        required
        placeholder="18位身份证号"
        autoCapitalize="characters"
        digits="orX"
        maxLength={18}
        hint={regionLabel && `证件归属：${regionLabel}（由证件号自动计算）`}
      />
      <GenderField card={card} />
      <IdCardField {...field('nationality')} label="民族" placeholder="如 汉" maxLength={10} />
      <IdCardField
        {...field('birthDate')}
        label="出生日期"
        placeholder="如 1990-01-01"
        maxLength={10}
        hint={age === undefined ? undefined : `当前 ${age} 岁（由证件号自动计算）`}
      />
      <IdCardField
        {...field('address')}
        label="身份证地址"
        placeholder="请输入身份证住址"
        multiline
      />
      <IdCardField {...field('authority')} label="签发机关" placeholder="如 XX市公安局XX分局" />
      <IdCardField {...field('validPeriod')} label="证件有效期" placeholder="起止日期或「长期」" />
    </Card>
  )
}
