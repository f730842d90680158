import { useRef, useState } from 'react'
import { ScrollView } from 'react-native'
import { failureText } from '@/core/api/api'
import { Alert } from '@/core/dialogs/dialog-bus'
import { useLeaveQuestion } from '@/core/form/unsaved-input'
import { useForm } from '@/core/form/use-form'
import { QueryView } from '@/core/query/query-view'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { asId, asText } from '@/core/router/params'
import { useSafeSearchParams } from '@/core/router/safe-router'
import { Screen } from '@/core/ui/screen'
import { EmptyView, LoadingView } from '@/core/ui/state-views'
import { Text } from '@/core/ui/text'
import { PageHeader } from '@/session/page-header'
import { useRequireAuth } from '@/session/use-require-auth'
import { ApplicationCard, ConclusionCard, HistoryCard } from './assessment-cards'
import { elderAssessments, fileAssessment, type SelfAssessment } from './assessment-requests'
import { assessmentErrors, NOT_SCORED, SelfAssessmentForm, SubmitBar } from './self-assessment-form'

const PARAMS = { elderId: asId, elderName: asText }

/** One elder's formal conclusion, and the family's own assessment that applies for one. */
export function FamilyAssessmentsScreen() {
  const { ready } = useRequireAuth('family')
  const { elderId, elderName } = useSafeSearchParams(PARAMS)
  if (!ready) return <Screen />
  if (elderId) return <Assessments key={elderId} elderId={elderId} elderName={elderName} />
  return (
    <Screen>
      <PageHeader title="失能评估" fallback="/family/elders" />
      <EmptyView icon="notes-medical" text="未指定老人" hint="请从老人健康档案进入失能评估" />
    </Screen>
  )
}

function Assessments({ elderId, elderName }: { elderId: number; elderName?: string }) {
  const query = useScreenQuery(elderAssessments(elderId))
  const form = useForm(NOT_SCORED, assessmentErrors)
  useLeaveQuestion(form.isChanged, '自评尚未提交')
  const [isOpen, setOpen] = useState(false)
  const page = useRef<ScrollView>(null)
  const send = useAction((values: SelfAssessment) => fileAssessment(elderId, values), {
    done: () =>
      Alert.alert(
        '提交成功',
        '自评已提交，等待平台评估。自评结果仅供参考，正式等级以医保部门评估为准。',
      ),
    failed: (error) => Alert.alert('提交失败', failureText(error, '提交失败，请稍后重试')),
    onDone() {
      form.reset()
      setOpen(false)
      page.current?.scrollTo({ y: 0, animated: false })
    },
  })

  return (
    <Screen safeAreaEdges={isOpen ? ['top', 'left', 'right'] : undefined}>
      <PageHeader
        title="失能评估"
        note={elderName && `老人：${elderName}`}
        action={
          query.data && {
            label: isOpen ? '收起表单' : '+ 自评申请',
            onPress: () => setOpen(!isOpen),
          }
        }
      />
      <ScrollView ref={page} contentContainerClassName="gap-3 px-4 pt-2 pb-8">
        <QueryView query={query} loading={<LoadingView text="加载中…" />}>
          {({ records, elder }) => (
            <>
              <ConclusionCard elder={elder} />
              {records[0] ? <ApplicationCard record={records[0]} /> : null}
              {isOpen ? <SelfAssessmentForm form={form} /> : null}
              <Text role="heading" className="pt-2 text-lead font-bold">
                评估记录（{records.length}）
              </Text>
              {records.map((record) => (
                <HistoryCard key={record.id} rec={record} />
              ))}
              {records.length === 0 ? (
                <EmptyView
                  icon="notes-medical"
                  text="暂无评估记录"
                  hint="点击右上角「+ 自评申请」发起首次评估"
                />
              ) : null}
            </>
          )}
        </QueryView>
      </ScrollView>
      {isOpen ? (
        <SubmitBar
          scores={form.values.scores}
          isBusy={send.isBusy}
          onSubmit={() => form.submit(send.run, (error) => Alert.alert('提示', error))}
        />
      ) : null}
    </Screen>
  )
}
