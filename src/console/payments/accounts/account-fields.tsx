import { View } from 'react-native'
import { ChoiceField, dotted, Field, FormRow, Line, Notice, PictureField } from '@/console/kit'
import type { Form } from '@/core/form/use-form'
import { type MediaCaptureFile, uploadMediaCapture } from '@/device/upload/media-upload'
import {
  currentType,
  metaOf,
  PAYMENT_ACCOUNT_FIELDS,
  PAYMENT_ACCOUNT_TYPE_META,
  PAYMENT_ACCOUNT_TYPES,
} from './account-types'
import type { AccountForm } from './change-rules'
import type { PaymentAccount } from './payment-account'

const TYPE_CHOICES = PAYMENT_ACCOUNT_TYPES.map((key) => {
  const { name, icon, tone } = PAYMENT_ACCOUNT_TYPE_META[key]
  return { key, label: name, icon, tone }
})
const EXAMPLES = {
  corporate: 'XX公司对公账户',
  wecom: 'XX公司微信收款',
  alipay: 'XX公司企业支付宝',
}

type Props = { form: Form<AccountForm>; isNew: boolean; onUploading: (isBusy: boolean) => void }

export function AccountFields({ form, isNew, onUploading }: Props) {
  const { type, photo } = form.values

  async function upload(file: MediaCaptureFile) {
    const { key, url } = await uploadMediaCapture({ ...file, fileName: `payqr-${Date.now()}.jpg` })
    form.set({ photo: { key, url: file.uri } })
    return { url }
  }

  return (
    <>
      {isNew && <ChoiceField label="收款方式" choices={TYPE_CHOICES} {...form.choice('type')} />}
      <Notice tone="warning">
        请确保信息与营业执照及银行开户资料完全一致，提交后将生成存证凭证。真实工商接口核验需另行采购资质，本阶段为强格式校验
        + 人工核对，平台不会假装核验通过。
      </Notice>
      <FormRow columns={2}>
        <Field label="账户名称" placeholder={`如 ${EXAMPLES[type]}`} {...form.text('label')} />
        {PAYMENT_ACCOUNT_FIELDS[type].map(({ key, ...field }) => (
          <Field key={key} autoComplete="off" {...field} {...form.text(key)} />
        ))}
      </FormRow>
      {type === 'wecom' && (
        <PictureField
          label="收款码图片（选填）"
          addLabel="点击上传企业微信收款码"
          width={168}
          height={120}
          value={photo?.url ?? ''}
          onChange={(url) => url || form.set({ photo: undefined })}
          upload={upload}
          onBusy={onUploading}
        />
      )}
    </>
  )
}

export function AccountReview({ account }: { account: PaymentAccount }) {
  const { label, type, company_name, bank_name, account_no } = account
  const kind = currentType(type) ? metaOf(type).name : '收款账户'
  return (
    <>
      <Line>请核对以下账户信息，确认无误后进入签字存证，本操作将记录操作人 / IP / 时间。</Line>
      <View className="gap-1 rounded-md bg-muted-soft p-3">
        <Line strong>{label}</Line>
        <Line>{dotted(kind, company_name || bank_name)}</Line>
        {account_no ? <Line>{account_no}</Line> : null}
      </View>
    </>
  )
}
