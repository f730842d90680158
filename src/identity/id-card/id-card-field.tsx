import type { ComponentProps } from 'react'
import { View } from 'react-native'
import { Chips } from '@/core/ui/chips'
import { Field } from '@/core/ui/field'
import { Tag } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import { type FieldSource, SOURCE_LABEL } from './id-card-ocr'
import type { IdCardForm } from './use-id-card-form'

type Sourced = { source?: FieldSource }

const SourceTag = ({ source = 'manual' }: Sourced) =>
  SOURCE_LABEL[source] ? <Tag text={SOURCE_LABEL[source]} tone="brand" /> : null

/** A field that says who has filled it. */
export const IdCardField = ({ source, ...field }: ComponentProps<typeof Field> & Sourced) => (
  <Field {...field} tag={<SourceTag source={source} />} />
)

const GENDERS = ['男', '女'].map((key) => ({ key, label: key }))

export function GenderField({ card }: { card: IdCardForm }) {
  const { value, onChangeText, source } = card.field('gender')
  return (
    <View>
      <View className="flex-row items-center gap-2">
        <Text className="font-semibold">性别</Text>
        <SourceTag source={source} />
      </View>
      <Chips label="性别" choices={GENDERS} value={value} onChange={onChangeText} />
    </View>
  )
}
