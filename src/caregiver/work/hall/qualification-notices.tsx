import type { UseQueryResult } from '@tanstack/react-query'
import { useIsFocused } from 'expo-router'
import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react'
import { View } from 'react-native'
import { Alert } from '@/core/dialogs/dialog-bus'
import { useSafeRouter } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { EmptyView } from '@/core/ui/state-views'
import type { CaregiverHall } from '../caregiver-order'
import { missingQualifications, QUALIFICATIONS, wantedCertsText } from './hall-rules'

const PROMPT = '完成身份证、人脸核身、健康证等必填资质并审核通过后，才能承接对应类型的订单。'

/**
 * Asks for missing qualifications, once for as long as the hall is open, and never over another
 * screen.
 */
export function useQualificationPrompt(query: UseQueryResult<CaregiverHall>) {
  const router = useSafeRouter()
  const isFocused = useIsFocused()
  const hasAsked = useRef(false)

  const ask = useEffectEvent(() => {
    const hall = query.data
    const missing = hall && !hall.guest ? missingQualifications(hall) : undefined
    if (missing === undefined || !isFocused || hasAsked.current) return
    if (hall?.qualification?.inReview) return
    hasAsked.current = true
    Alert.alert('请先完成资质上传', missing ? `${PROMPT}\n待完善：${missing}` : PROMPT, [
      { text: '稍后再说', style: 'cancel' },
      { text: '去上传资质', onPress: () => router.push(QUALIFICATIONS) },
    ])
  })

  // The dialog opens with a new answer and not with the focus: the change of path would close it
  // again.
  const answeredAt = query.dataUpdatedAt
  const [cachedAt] = useState(answeredAt)
  useEffect(() => {
    if (answeredAt !== cachedAt) ask()
  }, [answeredAt, cachedAt])
}

/** Says what is missing, in place of the orders. */
export function QualificationCard({ hall, missing }: { hall: CaregiverHall; missing: string }) {
  const router = useSafeRouter()
  const state = hall.qualification?.inReview ? '（已提交，等待审核）' : ''
  const todo = missing ? `待完善：${missing}${state}` : '请在「我的资质」中完成必填项'
  return (
    <View className="mx-4 mt-3 rounded-2xl border border-warning border-dashed bg-surface">
      <EmptyView
        icon="file-shield"
        text="待完善资质"
        hint={`资质未齐全前暂不展示可接订单\n${todo}`}
      >
        <Button label="去完善资质" onPress={() => router.push(QUALIFICATIONS)} />
      </EmptyView>
    </View>
  )
}

type EmptyProps = { hall?: CaregiverHall; text: string; children?: ReactNode }

/** Stands in place of open orders. Where all ask for certificates that she lacks, it leads to their upload. */
export function NoOpenOrders({ hall, text, children }: EmptyProps) {
  const router = useSafeRouter()
  const wanted = wantedCertsText(hall)
  const upload = () => router.push(QUALIFICATIONS, { focus: 'certs' })
  return (
    <EmptyView text={text} hint={wanted}>
      {wanted ? <Button kind="soft" label="去上传证书" onPress={upload} /> : null}
      {children}
    </EmptyView>
  )
}
