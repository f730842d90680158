import type { ReactNode } from 'react'
import { View } from 'react-native'
import { failureText, NO_ANSWER } from '@/core/api/api'
import { type FormErrors, inDialog, useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { useSafeRouter } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { Icon } from '@/core/ui/icon/icon'
import { Text, TextInput } from '@/core/ui/text'
import type { UploadResult } from '@/device/upload/cos-upload'
import { UploadButton } from '@/device/upload/lazy-uploads'
import type { ProfileCardProps } from './profile-complete-card'
import { TipBox } from './tip-bar'
import { saveBasicProfile } from './tip-requests'

const MAX_NICKNAME = 30

type Values = { nickname: string }

function profileErrors({ nickname }: Values): FormErrors<Values> {
  const { length } = [...nickname.trim()]
  if (length === 0) return { nickname: '请填写昵称' }
  return length > MAX_NICKNAME ? { nickname: '昵称不能超过30字' } : {}
}

type Props = Omit<ProfileCardProps, 'onVisibilityChange'> & { onDismiss: () => void }

export function ProfileForm({ role, phone, avatarUrl, onDismiss }: Props) {
  const router = useSafeRouter()
  const form = useForm({ nickname: '' }, profileErrors)
  const saveName = useAction(
    ({ nickname }: Values) => saveBasicProfile(role, { nickname: nickname.trim() }),
    { failed: { title: '保存失败', otherwise: NO_ANSWER } },
  )
  const saveAvatar = useAction(
    ({ key }: UploadResult) => saveBasicProfile(role, { avatarKey: key }),
    {
      failed: (error) => ({
        title: '保存失败',
        text: `头像已上传，但保存到档案失败：${failureText(error)}`,
      }),
    },
  )

  const wanted = `为方便家人与护理师识别您，建议完善昵称${phone ? '' : '、绑定手机号'}与实名信息。`
  return (
    <TipBox>
      <View className="px-3 pb-3">
        <View className="flex-row items-center gap-2">
          <Icon name="id-card" tone="brand" size={18} />
          <Text role="heading" className="flex-1 text-lead font-bold">
            完善个人资料
          </Text>
          <Button small kind="plain" label="以后再说" onPress={onDismiss} />
        </View>
        <Text className="pb-1 text-caption text-muted">{wanted}</Text>
        <Row label="昵称" isRequired>
          <TextInput
            aria-label="昵称"
            value={form.values.nickname}
            onChangeText={(nickname) => form.set({ nickname })}
            maxLength={MAX_NICKNAME}
            placeholder="30 字以内"
            className="h-11 min-w-0 flex-1 rounded-xl border border-line bg-surface px-3"
          />
          <Button
            small
            label="保存"
            busy={saveName.isBusy}
            onPress={() => form.submit(saveName.run, inDialog)}
          />
        </Row>
        <Row label="手机号">
          <Text className={`flex-1 ${phone ? '' : 'text-warning'}`}>
            {phone || '待完善（后续将支持自助绑定）'}
          </Text>
        </Row>
        <Row label="实名">
          <Button
            small
            kind="plain"
            label="去实名认证 →"
            onPress={() => router.push(`/${role}/verify`)}
          />
        </Row>
        <Row label="头像">
          {avatarUrl ? <Text className="text-muted">已设置</Text> : null}
          <UploadButton
            type="avatar"
            variant="ghost"
            label={avatarUrl ? '更换头像' : '上传头像（可选）'}
            onUploaded={(upload) => void saveAvatar.run(upload)}
          />
        </Row>
      </View>
    </TipBox>
  )
}

type RowProps = { label: string; isRequired?: boolean; children: ReactNode }

const Row = ({ label, isRequired, children }: RowProps) => (
  <View className="min-h-12 flex-row items-center gap-2">
    <Text className="w-14 shrink-0">
      {label}
      {isRequired && <Text className="text-danger">*</Text>}
    </Text>
    {children}
  </View>
)
