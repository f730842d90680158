import { useState } from 'react'
import { ScrollView } from 'react-native'
import { showActions, showAlert } from '@/core/dialogs/dialog-bus'
import { inDialog, useForm } from '@/core/form/use-form'
import { QueryView } from '@/core/query/query-view'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { Field } from '@/core/ui/field'
import { FormSheet } from '@/core/ui/form-sheet'
import { ProfileGroup, ProfileRow } from '@/core/ui/profile-rows'
import { Screen } from '@/core/ui/screen'
import { useServiceCity } from '@/device/city/service-city'
import { describeCosError } from '@/device/upload/cos-error'
import type { PickedFile } from '@/device/upload/cos-upload'
import { uploadFile } from '@/device/upload/cos-upload'
import { pickPhoto } from '@/device/upload/pick-file'
import { PageHeader } from '@/session/page-header'
import { useRequireAuth } from '@/session/use-require-auth'
import { changeProfile, type FamilyMe, familyMe, type Gender } from './profile-requests'
import { GENDERS, MOST_CHARACTERS } from './profile-words'

const TEXTS = {
  nickname: { title: '修改名字', label: '名字', placeholder: '请输入真实姓名' },
  signature: { title: '修改签名', label: '签名', placeholder: '请输入签名（最多 30 字）' },
}

type TextField = keyof typeof TEXTS

/** "个人资料": each row is saved by itself. */
export function FamilyProfileEditScreen() {
  const { ready } = useRequireAuth('family')
  const query = useScreenQuery({ ...familyMe, enabled: ready })
  if (!ready) return <Screen />
  return (
    <Screen>
      <PageHeader title="个人资料" />
      <ScrollView contentContainerClassName="pt-2 pb-8">
        <QueryView query={query}>{(me) => <ProfileRows me={me} />}</QueryView>
      </ScrollView>
    </Screen>
  )
}

function ProfileRows({ me }: { me: FamilyMe }) {
  const router = useSafeRouter()
  const { cityName } = useServiceCity()
  const [edited, setEdited] = useState<TextField>()
  const setGender = useAction((gender: Gender) => changeProfile({ gender }), { failed: '保存失败' })
  const setAvatar = useAction(
    async (photo: PickedFile) =>
      changeProfile({ avatarKey: (await uploadFile(photo, 'avatar')).key }),
    { failed: (error) => ({ title: '上传失败', text: describeCosError(error) }) },
  )

  async function handleAvatarPress() {
    if (setAvatar.isBusy) return
    const photo = await pickPhoto()
    if (photo === 'denied') void showAlert('提示', '未授予相册权限')
    else if (photo) void setAvatar.run(photo)
  }
  const chooseGender = () =>
    showActions('选择性别', undefined, [
      ...GENDERS.map(({ key, label }) => ({ text: label, onPress: () => void setGender.run(key) })),
      { text: '取消', style: 'cancel', onPress() {} },
    ])

  return (
    <>
      <ProfileGroup>
        <ProfileRow
          label="头像"
          avatarUri={me.avatarUrl}
          value={setAvatar.isBusy && '上传中…'}
          placeholder=""
          onPress={handleAvatarPress}
        />
        <ProfileRow label="名字" value={me.nickname} onPress={() => setEdited('nickname')} />
        <ProfileRow
          label="性别"
          value={GENDERS.find(({ key }) => key === me.gender)?.label}
          placeholder="保密"
          onPress={chooseGender}
        />
        <ProfileRow
          label="地区"
          value={cityName}
          placeholder="由服务地址决定"
          onPress={() => void showAlert('地区', '地区由服务地址所在城市自动决定，暂不支持直接修改')}
        />
        <ProfileRow
          label="手机号"
          value={me.phone?.replace(/^(.{3}).{4}(.{4})$/, '$1****$2')}
          placeholder="待绑定"
        />
        <ProfileRow label="签名" value={me.signature} onPress={() => setEdited('signature')} />
      </ProfileGroup>
      <ProfileGroup>
        <ProfileRow
          label="我的服务地址"
          placeholder=""
          onPress={() => router.push('/family/addresses')}
        />
        <ProfileRow
          label="我的老人档案"
          placeholder=""
          onPress={() => router.push('/family/my-profiles')}
        />
      </ProfileGroup>
      <ProfileGroup>
        <ProfileRow
          label="实名认证"
          value={me.id_verified ? '已认证' : '未认证'}
          onPress={() => router.push('/family/verify')}
        />
      </ProfileGroup>
      {edited ? (
        <EditSheet field={edited} saved={me[edited] ?? ''} onClose={() => setEdited(undefined)} />
      ) : null}
    </>
  )
}

type SheetProps = { field: TextField; saved: string; onClose: () => void }

function EditSheet({ field, saved, onClose }: SheetProps) {
  const { title, ...input } = TEXTS[field]
  // Typing stops at the limit, but what was stored elsewhere may be longer.
  const form = useForm({ text: saved }, ({ text }) =>
    field === 'signature' && text.trim().length > MOST_CHARACTERS ? { text: '签名最多 30 字' } : {},
  )
  const save = useAction(({ text }: { text: string }) => changeProfile({ [field]: text }), {
    failed: '保存失败',
    onDone: onClose,
  })
  const submit = () => form.submit(save.run, inDialog)
  return (
    <FormSheet
      title={title}
      isChanged={false}
      submit={{ label: '保存', busyLabel: '保存中…', busy: save.isBusy, onPress: submit }}
      onClose={onClose}
    >
      <Field
        {...input}
        {...form.text('text')}
        autoFocus
        maxLength={MOST_CHARACTERS}
        onSubmitEditing={submit}
      />
    </FormSheet>
  )
}
