import { useState } from 'react'
import {
  ChoiceField,
  FailureNotice,
  Field,
  FormDialog,
  FormRow,
  Labelled,
  Line,
  NumberField,
  SelectBox,
  useEditedRow,
} from '@/console/kit'
import { isCityAccount, useDelegate } from '@/console/shell'
import { apiErrorText } from '@/core/api/api'
import { inDialog, useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useAuth } from '@/session/auth-context'
import type { HousekeepingStaffProfile } from '../../showcase/staff-profile'
import { formOfStaff, type StaffForm, staffBody, staffErrors } from './staff-form'
import { StaffPictures } from './staff-pictures'
import { cityChoices, itemChoices, saveStaff, staffList } from './staff-requests'

const UNBOUND = '暂不关联（预约按钮置灰）'

const STATUSES = [
  { key: 'on', label: '上架' },
  { key: 'off', label: '下架' },
]

type Props = { staff: Partial<HousekeepingStaffProfile>; onClose: () => void }

export function StaffDialog({ staff, onClose }: Props) {
  const { profile } = useAuth()
  const org = profile?.org
  const hasOwnCity = org?.level === 'city' || isCityAccount(profile)
  const { delegateCityId } = useDelegate()
  const cityId = (hasOwnCity ? Number(org?.id) : delegateCityId) || undefined
  const stored = useEditedRow(staffList, staff.id)
  const form = useForm(formOfStaff({ cityId, ...(stored.data ?? staff) }), (typed) =>
    staffErrors(typed, hasOwnCity),
  )
  const cities = useScreenQuery({ ...cityChoices, enabled: !hasOwnCity })
  const items = useScreenQuery(itemChoices)
  const [isUploading, setUploading] = useState(false)
  const save = useAction(
    (typed: StaffForm) => saveStaff(staff.id, staffBody(typed), typed.version),
    {
      failed: (error) => ({ title: '保存失败', text: apiErrorText(error) || '请重试' }),
      onDone: onClose,
    },
  )
  const handleSave = () => form.submit(save.run, inDialog)

  return (
    <FormDialog
      drawer
      title={staff.id ? '编辑家政服务人员' : '新增家政服务人员'}
      form={form}
      query={stored}
      submit={{
        label: '保存',
        busyLabel: '保存中…',
        onPress: handleSave,
        busy: save.isBusy,
        disabled: isUploading,
      }}
      onClose={onClose}
    >
      <StaffPictures form={form} isBusy={isUploading} onBusy={setUploading} />
      <FailureNotice query={cities} title="城市加载失败" />
      <FormRow>
        {hasOwnCity ? (
          <Field
            label="归属城市 （本账号绑定城市，不可改）"
            editable={false}
            value={org?.name || `城市#${org?.id ?? ''}`}
            onChangeText={() => {}}
          />
        ) : (
          <Labelled label="归属城市">
            <SelectBox
              label="选择归属城市"
              placeholder="请选择城市"
              choices={cities.data ?? []}
              {...form.choice('cityId')}
            />
          </Labelled>
        )}
        <Field
          required
          label="姓名"
          placeholder="如 王秀英"
          maxLength={60}
          {...form.text('name')}
        />
      </FormRow>
      <Field
        label="服务项目（多选，用逗号/顿号分隔）"
        placeholder="如 日常保洁、深度保洁、收纳整理"
        {...form.text('serviceItemsText')}
      />
      <Field
        label="业务范围"
        placeholder="如 锦江区、武侯区上门保洁"
        maxLength={200}
        {...form.text('serviceArea')}
      />
      <Field
        multiline
        counter
        label="详细介绍"
        placeholder="服务经历、擅长领域等"
        maxLength={2000}
        {...form.text('intro')}
      />
      <FormRow>
        <NumberField label="从业年限" placeholder="0" inputMode="numeric" {...form.text('years')} />
        <NumberField
          label="排序（小在前）"
          placeholder="0"
          inputMode="numeric"
          {...form.text('sort')}
        />
      </FormRow>
      <Field
        label="资质证书（用逗号/顿号分隔）"
        placeholder="如 家政服务员证、健康证"
        {...form.text('certsText')}
      />
      <FormRow>
        <NumberField
          label="评分（0-5，留空不展示）"
          placeholder="如 4.8"
          {...form.text('rating')}
        />
        <NumberField
          label="完成单量（留空不展示）"
          placeholder="如 120"
          inputMode="numeric"
          {...form.text('ordersDone')}
        />
      </FormRow>
      <Line quiet>
        评分与单量由运营录入，APP 端会标注「资料录入」角标；真实接单数据接入后自动派生覆盖。
      </Line>
      <FailureNotice query={items} title="服务项加载失败" />
      <Labelled label="关联服务项（用于「预约TA」跳转，可选）">
        <SelectBox
          label="选择关联服务项"
          placeholder={items.data ? UNBOUND : '已关联服务项'}
          shown={form.values.hkItemId ? undefined : UNBOUND}
          choices={[{ key: 0, label: '暂不关联' }, ...(items.data ?? [])]}
          value={form.values.hkItemId ?? 0}
          onChange={(id) => form.set({ hkItemId: id || null })}
        />
      </Labelled>
      <ChoiceField label="上架状态" choices={STATUSES} {...form.choice('status')} />
    </FormDialog>
  )
}
