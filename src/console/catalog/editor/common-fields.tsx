import { Field, FormRow, PictureField } from '@/console/kit'
import { CONSULT_BLOCK } from '@/domain/catalog/biz-blocks'

export const OF_THE_CITY = '（本城覆盖 · 留空沿用总部）'

type DescriptionProps = {
  bizBlock: number
  isCity?: boolean
  value: string
  onChangeText: (text: string) => void
}

export function DescriptionField({ bizBlock, isCity, ...text }: DescriptionProps) {
  const [name, use, placeholder] =
    bizBlock === CONSULT_BLOCK
      ? ['服务介绍', '（家属端介绍咨询页展示）', '向家属介绍该咨询/居间服务的内容、流程与价值']
      : [
          '服务包含明细',
          '（选填，家属端下单/订单详情页展示）',
          '以顿号分隔填写包含的主要细分类目，如：生命体征监测、术后伤口护理、用药指导',
        ]
  const label = `${name}${isCity ? OF_THE_CITY : use}`
  return <Field multiline label={label} placeholder={placeholder} {...text} />
}

type CoverProps = {
  label: string
  hint?: string
  value: string
  onChange: (address: string) => void
  onBusy: (isBusy: boolean) => void
}

export const CoverField = (props: CoverProps) => (
  <FormRow>
    <PictureField addLabel="上传封面" width={128} height={96} {...props} />
    <Field
      label="或直接粘贴图片链接（手动方式兼容保留）"
      placeholder="https://"
      inputMode="url"
      autoCapitalize="none"
      autoComplete="off"
      value={props.value}
      onChangeText={props.onChange}
    />
  </FormRow>
)
