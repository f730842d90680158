import { useState } from 'react'
import { ScrollView, View } from 'react-native'
import { useLeaveQuestion } from '@/core/form/unsaved-input'
import { QueryView } from '@/core/query/query-view'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { Screen } from '@/core/ui/screen'
import { StepBar } from '@/core/ui/step-bar'
import { Text } from '@/core/ui/text'
import { PageHeader } from '@/session/page-header'
import { useRequireAuth } from '@/session/use-require-auth'
import { type CaregiverMe, caregiverMe } from '../../work/caregiver-me'
import { FaceStep, useFaceStep } from './face-step'
import { IdentityStep, useIdentityStep } from './identity-step'

const STEPS = ['实名信息', '人脸核验', '完成']

/** Real name and face check in one go. */
export function CgVerifyWizardScreen() {
  const { ready } = useRequireAuth('caregiver', '/caregiver-login')
  const me = useScreenQuery({ ...caregiverMe(), enabled: ready })
  return (
    <Screen>
      <PageHeader title="护理员认证" />
      <ScrollView contentContainerClassName="grow gap-4 px-4 pb-8">
        <Text className="text-caption text-muted">
          护理员上门服务需实人核验：先完成实名认证，再自动衔接人脸核验
        </Text>
        <QueryView query={me}>{(known) => <Wizard me={known} />}</QueryView>
      </ScrollView>
    </Screen>
  )
}

function stepOf({ id_verified, face_check_status, id_card_front_key }: CaregiverMe) {
  if (!id_verified) return 1
  if (face_check_status === 'passed') return 3
  return id_card_front_key ? 2 : 1
}

function Wizard({ me }: { me: CaregiverMe }) {
  // The step that she has chosen herself. No read moves her from it: a phone reads anew each time
  // its camera closes.
  const [reached, goTo] = useState<number>()
  const step = reached ?? stepOf(me)
  const identity = useIdentityStep(me, goTo)
  useLeaveQuestion(step === 1 && identity.isChanged, '实名信息尚未提交')
  const { values, photos } = identity.card
  const face = useFaceStep(
    {
      idCardFrontKey: photos.front?.key ?? me.id_card_front_key ?? '',
      idCardBackKey: photos.back?.key,
      name: values.name.trim(),
      idCardNo: values.idNumber.trim().toUpperCase(),
    },
    () => goTo(3),
  )
  return (
    <>
      <StepBar steps={STEPS} current={step} />
      {step === 1 ? <IdentityStep {...identity} /> : null}
      {step === 2 ? <FaceStep face={face} onBack={() => goTo(1)} /> : null}
      {step === 3 ? <Done name={me.name} /> : null}
    </>
  )
}

function Done({ name }: { name?: string }) {
  const router = useSafeRouter()
  return (
    <Card className="gap-4">
      <View className="items-center gap-2 pt-4">
        <Icon name="circle-check" tone="brand" size={56} />
        <Text role="heading" className="text-title font-bold">
          认证已完成
        </Text>
        <Text>{`已通过实名认证与人脸核验${name ? `（${name}）` : ''}`}</Text>
      </View>
      <Text className="text-muted">
        已完成实人核验，可开始接单。如入驻审核或资质未完善，请前往「认证与资质」继续办理。
      </Text>
      <Button label="前往认证与资质" onPress={() => router.replace('/caregiver/qualifications')} />
    </Card>
  )
}
