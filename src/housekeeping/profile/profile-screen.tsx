import type { ReactNode } from 'react'
import { ScrollView } from 'react-native'
import { allOf, QueryView } from '@/core/query/query-view'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { asId, asOneOf, asText } from '@/core/router/params'
import { useSafeRouter, useSafeSearchParams } from '@/core/router/safe-router'
import { BottomBar } from '@/core/ui/bottom-bar'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Chips } from '@/core/ui/chips'
import { Field } from '@/core/ui/field'
import { NewerStrip } from '@/core/ui/form-sheet'
import { Screen } from '@/core/ui/screen'
import { EmptyView } from '@/core/ui/state-views'
import { familyAddresses } from '@/family/account/addresses/address-requests'
import { PageHeader } from '@/session/page-header'
import { useRequireAuth } from '@/session/use-require-auth'
import { AddressRow } from '../address-row'
import { FormGroup } from '../form-group'
import { profileToEdit } from '../housekeeping-requests'
import { type Question, questionsOf, TITLES, WISHES } from './profile-form'
import { SitePhotos } from './site-photos'
import { type ProfileFormProps, useProfileForm } from './use-profile-form'

const PARAMS = {
  type: asOneOf('housekeeping', 'maternity', 'repair_move'),
  itemId: asId,
  profileId: asId,
  homeId: asId,
  remark: asText,
}

/** Asks what a worker should know before the first visit, once for all orders of a kind. */
export function FamilyHkProfileScreen() {
  const { ready } = useRequireAuth('family')
  const { type = 'housekeeping', itemId, profileId, homeId, remark } = useSafeSearchParams(PARAMS)
  const isEditing = profileId !== undefined
  const addresses = useScreenQuery({ ...familyAddresses, enabled: ready })
  const saved = useScreenQuery({ ...profileToEdit(type, profileId), enabled: ready && isEditing })
  const header = <PageHeader title={isEditing ? '编辑服务档案' : TITLES[type].screen} />

  const records = isEditing ? allOf({ addresses, saved }) : allOf({ addresses })
  if (ready && records.data && saved.data !== null) {
    const profile = saved.data
    return (
      <ProfileForm
        header={header}
        type={type}
        itemId={itemId}
        remark={remark}
        homeId={homeId}
        profile={profile}
        addresses={records.data.addresses}
      />
    )
  }
  return (
    <Screen>
      {header}
      <QueryView<object> query={records}>
        {() => ready && <EmptyView icon="folder-open" text="该档案不存在或已删除" />}
      </QueryView>
    </Screen>
  )
}

function ProfileForm({ header, ...props }: ProfileFormProps & { header: ReactNode }) {
  const router = useSafeRouter()
  const { type, addresses, itemId } = props
  const { form, address, isUploading, addPhoto, isSaving, handleSave } = useProfileForm(props)
  const { photos } = form.values

  const ask = (question: Question) => (
    <QuestionRow key={question.key} question={question} {...form.choice(question.key)} />
  )

  return (
    <Screen safeAreaEdges={['top', 'left', 'right']}>
      {header}
      <ScrollView
        keyboardShouldPersistTaps="handled"
        contentContainerClassName="gap-4 px-4 pt-1 pb-6"
      >
        <FormGroup title="基本信息">
          <Card className="gap-1 pb-1">
            <FormGroup small required title="服务地址（联系人 / 电话自动带出）">
              <AddressRow
                addresses={addresses}
                chosen={address}
                onChoose={(addressId) => form.set({ addressId })}
                prompt="请选择已有地址，或新增服务地址"
              />
            </FormGroup>
            <Button
              small
              kind="plain"
              icon="plus"
              label="新增服务地址（需精确到门牌号）"
              onPress={() => router.push('/family/addresses')}
            />
          </Card>
        </FormGroup>
        <FormGroup title={TITLES[type].section}>
          <Card className="gap-4">{questionsOf(type, form.values).map(ask)}</Card>
        </FormGroup>
        <FormGroup title="服务要求">
          <Card className="gap-4">
            {WISHES.map(ask)}
            <SitePhotos
              photos={photos}
              isUploading={isUploading}
              onAdd={addPhoto}
              onChange={(kept) => form.set({ photos: kept })}
            />
          </Card>
        </FormGroup>
      </ScrollView>
      <NewerStrip {...form} />
      <BottomBar>
        <Button label={itemId ? '保存并继续' : '保存档案'} busy={isSaving} onPress={handleSave} />
      </BottomBar>
    </Screen>
  )
}

type RowProps = {
  question: Question
  value: string
  onChange: (answer: string) => void
  error?: string
}

function QuestionRow({ question, value, onChange, error }: RowProps) {
  const { label, missing, options, placeholder, multiline, number } = question
  const required = missing !== undefined
  if (!options) {
    return (
      <Field
        label={label}
        required={required}
        placeholder={placeholder}
        multiline={multiline}
        value={value}
        error={error}
        inputMode={number?.inputMode}
        maxLength={500}
        onChangeText={onChange}
      />
    )
  }
  const choices = Object.entries(options).map(([key, text]) => ({ key, label: text }))
  return (
    <FormGroup small title={label} required={required}>
      <Chips label={label} choices={choices} value={value} onChange={onChange} />
    </FormGroup>
  )
}
