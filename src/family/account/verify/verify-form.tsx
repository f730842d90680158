import { type ReactNode, useState } from 'react'
import { View } from 'react-native'
import { useRealNameCode } from '@/auth/sms/real-name-code'
import { failureText } from '@/core/api/api'
import { useLeaveQuestion } from '@/core/form/unsaved-input'
import { useForm } from '@/core/form/use-form'
import { codeDigits, isMobile } from '@/core/format/phone-number'
import { useAction } from '@/core/query/use-action'
import { useSafeRouter } from '@/core/router/safe-router'
import { safeToast } from '@/core/toast/toast'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Field } from '@/core/ui/field'
import { StepBar } from '@/core/ui/step-bar'
import { Text } from '@/core/ui/text'
import { isValidIdCardNoStrict } from '@/domain/id-card/id-card-number'
import { MediaCaptureModal } from '@/identity/capture/media-capture-modal'
import { IdCardUploader } from '@/identity/id-card/id-card-uploader'
import { useIdCardForm } from '@/identity/id-card/use-id-card-form'
import type { FamilyMe } from '../profile/profile-requests'
import { CardFields } from './card-fields'
import { verifyIdentity } from './verify-requests'

const STEPS = ['上传证件', '确认信息', '手机确认']
const NO_PHOTOS = '请先上传身份证正反面'

const refuse = (text: string) => safeToast('error', text)

/**
 * Takes the photos of the card, the fields read from them, and the phone. Every value survives a
 * step back.
 */
export function VerifyForm({ me }: { me: FamilyMe }) {
  const router = useSafeRouter()
  const [step, setStep] = useState(1)
  const card = useIdCardForm({
    role: 'family',
    start: { name: me.real_name },
    firstPhotoKeeps: true,
    uploadToast: true,
  })
  const contact = useForm({ phone: '', code: '' })
  useLeaveQuestion(card.isChanged || contact.isChanged, '实名认证尚未提交')
  const phone = me.phone || contact.values.phone
  const codeField = useRealNameCode({
    ...contact.text('code'),
    phone,
    sentNote: '请查收短信',
    errorText: (error) => failureText(error, '发送失败'),
  })
  const verify = useAction(verifyIdentity, {
    done: { title: '实名认证成功', text: '已完成认证，将优先为您派单', toast: true },
    failed: { otherwise: '认证失败' },
    onDone: () => router.backOr('/'),
  })

  function submit() {
    const realName = card.values.name.trim()
    const idCardNo = card.values.idNumber.trim().toUpperCase()
    const code = me.phone ? undefined : codeDigits(contact.values.code)
    if (realName.length < 2) return refuse('请输入真实姓名（至少2个字）')
    if (!isValidIdCardNoStrict(idCardNo)) return refuse('请输入正确的18位身份证号')
    if (card.hasOtherBirthDate) {
      safeToast('info', '出生日期与证件号不一致', '请核对，可继续提交以当前填写为准')
    }
    if (!isMobile(phone)) return refuse('请输入正确的11位手机号')
    if (code === '') return refuse('请输入短信验证码')
    // A preview is enough to go on, but its upload may have failed since or still be running.
    if (!card.hasPhotos) return refuse(NO_PHOTOS)
    void verify.run({ realName, idCardNo, phone, code, ...card.submission() })
  }

  const hasPreviews = !!card.photos.front && !!card.photos.back
  return (
    <>
      <StepBar steps={STEPS} current={step} />
      {step === 1 ? (
        <>
          <Card className="gap-4">
            <Text className="text-muted">
              请上传身份证正反面，系统将自动识别姓名、身份证号等信息
            </Text>
            <IdCardUploader {...card.tile('front')} />
            <IdCardUploader {...card.tile('back')} />
          </Card>
          <Button
            kind={hasPreviews ? 'primary' : 'waiting'}
            label="下一步：确认信息"
            onPress={() => (hasPreviews ? setStep(2) : refuse(NO_PHOTOS))}
          />
        </>
      ) : step === 2 ? (
        <>
          <CardFields card={card} />
          <BackAnd onBack={() => setStep(1)}>
            <Button label="下一步：手机确认" onPress={() => setStep(3)} />
          </BackAnd>
        </>
      ) : (
        <>
          <Card className="gap-4">
            <Text className="text-muted">
              {me.phone ? '实名将使用登录手机号（不可修改）' : '首次绑定实名手机号（需短信验证）'}
            </Text>
            <Field
              {...contact.text('phone')}
              label="实名手机号"
              placeholder="实名手机号"
              value={phone}
              editable={!me.phone}
              digits
              inputMode="tel"
              maxLength={11}
            />
            {me.phone ? null : codeField}
          </Card>
          <BackAnd onBack={() => setStep(2)}>
            <Button label="提交认证" busy={verify.isBusy} onPress={submit} />
          </BackAnd>
          <Text className="text-center text-caption text-muted">
            提交后即完成认证，无需人脸核验；实名信息加密存储
          </Text>
        </>
      )}
      <MediaCaptureModal {...card.capture} />
    </>
  )
}

function BackAnd({ onBack, children }: { onBack: () => void; children: ReactNode }) {
  return (
    <View className="flex-row gap-3">
      <Button kind="quiet" label="上一步" onPress={onBack} />
      <View className="flex-1">{children}</View>
    </View>
  )
}
