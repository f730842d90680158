import {
  ChoiceField,
  Field,
  FormDialog,
  NumberField,
  parseNumber,
  useEditedRow,
} from '@/console/kit'
import { failureText } from '@/core/api/api'
import { inDialog, useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { isOfHq } from '../mall-desk'
import { categoryList, saveCat } from '../mall-requests'
import type { MallCategory, OnOff } from '../mall-types'

export const SAVED_AS_CITY = { title: '已保存为本城类目', text: '总部类目未改动' }

const STATUSES = [
  { key: 'on', label: '启用' },
  { key: 'off', label: '停用' },
] as const

type Values = { name: string; sort: string; status: OnOff; version?: string }

type Props = { category?: MallCategory; onClose: () => void }

export function CategoryDialog({ category, onClose }: Props) {
  const stored = useEditedRow(categoryList, category?.id)
  const form = useForm<Values>(
    {
      version: stored.data?.version,
      name: stored.data?.name ?? '',
      sort: String(stored.data?.sort ?? ''),
      status: stored.data?.status ?? 'on',
    },
    ({ name }) => (name.trim() ? {} : { name: '请填写类目名称' }),
  )
  const text = category && !isOfHq(category) ? '类目已更新' : '类目已保存'
  const save = useAction(
    ({ name, sort, status, version }: Values) => {
      const body = { name: name.trim(), sort: parseNumber(sort) || 0, status }
      return saveCat(category?.id, body, version).then(
        () => ({ title: '已保存', text }),
        (error) => {
          // The backend may tell of a copy in the form of a refusal.
          if (failureText(error).includes(SAVED_AS_CITY.title)) return SAVED_AS_CITY
          throw error
        },
      )
    },
    { done: (message) => message, failed: '保存失败', onDone: onClose },
  )
  const editable = !save.isBusy
  return (
    <FormDialog
      title={category ? '编辑经营类目' : '新增经营类目'}
      form={form}
      query={stored}
      submit={{
        label: '保存',
        busyLabel: '保存中…',
        busy: save.isBusy,
        onPress: () => form.submit(save.run, inDialog),
      }}
      onClose={onClose}
    >
      <Field
        autoFocus
        label="类目名称"
        placeholder="如：健康监测"
        editable={editable}
        {...form.text('name')}
      />
      <NumberField
        label="排序（数字越小越靠前）"
        placeholder="0"
        editable={editable}
        {...form.text('sort')}
      />
      <ChoiceField label="状态" choices={STATUSES} {...form.choice('status')} />
    </FormDialog>
  )
}
