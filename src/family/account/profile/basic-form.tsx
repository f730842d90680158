import { View } from 'react-native'
import { GENDERS, MOST_PROFILE_CHARACTERS, profileAfter } from '@/account/profile-edit'
import { changesOf } from '@/core/form/changes'
import type { Form } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { useSafeRouter } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Chips } from '@/core/ui/chips'
import { Field } from '@/core/ui/field'
import { FormPart } from '@/core/ui/form-sheet'
import { Text } from '@/core/ui/text'
import { changeProfile, type FamilyBasicProfile } from './profile-requests'
import { RELATIONS } from './profile-words'

export const basicValues = (profile: FamilyBasicProfile = {}) => ({
  nickname: profile.nickname ?? '',
  realName: profile.realName ?? '',
  gender: profile.gender ?? null,
  relation: profile.relation ?? null,
})

type Values = ReturnType<typeof basicValues>

export function BasicForm({ profile, form }: { profile: FamilyBasicProfile; form: Form<Values> }) {
  const router = useSafeRouter()
  const save = useAction((values: Values) => changeProfile(changesOf(form.start, values)), {
    done: { title: '保存成功', text: '基础信息已更新' },
    failed: '保存失败',
    onDone: (_, sent) => form.markSaved(sent, profileAfter(form.start, sent)),
  })
  return (
    <Card className="gap-4">
      <Field
        label="昵称（微信/支付宝授权可自动带出，也可手动修改）"
        placeholder="请填写昵称（首页与订单展示用）"
        maxLength={MOST_PROFILE_CHARACTERS}
        {...form.text('nickname')}
      />
      <Field label="姓名" placeholder="请填写真实姓名" {...form.text('realName')} />
      <FormPart title="手机号（注册即有，自动带出）">
        <Text className="rounded-xl bg-page p-3 text-muted">{profile.phone || '-'}</Text>
      </FormPart>
      <FormPart title="性别">
        <Chips label="性别" choices={GENDERS} {...form.choice('gender')} />
      </FormPart>
      <FormPart title="与服务对象关系">
        <Chips label="与服务对象关系" choices={RELATIONS} {...form.choice('relation')} />
      </FormPart>
      <View className="flex-row items-center justify-between">
        <Text>服务地址 {profile.addressCount ?? 0} 个</Text>
        <Button
          small
          kind="plain"
          label="管理地址"
          onPress={() => router.push('/family/addresses')}
        />
      </View>
      <Button label="保存修改" busy={save.isBusy} onPress={() => form.submit(save.run)} />
    </Card>
  )
}
