import { ScrollView, View } from 'react-native'
import { Alert } from '@/core/dialogs/dialog-bus'
import { useLeaveQuestion } from '@/core/form/unsaved-input'
import { useForm } from '@/core/form/use-form'
import { QueryView } from '@/core/query/query-view'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { safeToast } from '@/core/toast/toast'
import { Button } from '@/core/ui/button'
import { Screen } from '@/core/ui/screen'
import { PageHeader } from '@/session/page-header'
import { useIsCaregiver } from '../use-is-caregiver'
import { listenForm, saveListenRules } from './listen-requests'
import { LISTEN_RULES_DEFAULT, type ListenForm, listenErrors } from './listen-rules'
import { RuleCards } from './rule-cards'

const TITLE = '听单设置'

export function CgListenRulesScreen() {
  const isCaregiver = useIsCaregiver()
  const saved = useScreenQuery({ ...listenForm(), enabled: isCaregiver })
  if (!isCaregiver) return <Screen />

  if (saved.data) return <RulesEditor saved={saved.data} />
  return (
    <Screen>
      <PageHeader title={TITLE} />
      <QueryView query={saved}>{() => null}</QueryView>
    </Screen>
  )
}

function RulesEditor({ saved }: { saved: ListenForm }) {
  const router = useSafeRouter()
  const form = useForm(saved, listenErrors)
  useLeaveQuestion(form.isChanged, '听单设置尚未保存')
  const save = useAction(saveListenRules, {
    done: '听单设置已保存',
    onDone: () => router.backOr('/caregiver/home'),
  })

  const reset = () =>
    Alert.alert('恢复默认', '将清空全部听单设置，恢复为「不限」。', [
      { text: '取消', style: 'cancel' },
      { text: '恢复默认', style: 'destructive', onPress: () => form.set(LISTEN_RULES_DEFAULT) },
    ])

  return (
    <Screen>
      <PageHeader title={TITLE} />
      <ScrollView contentContainerClassName="gap-3 px-4 pt-1 pb-6">
        <RuleCards form={form.values} onChange={form.set} />
      </ScrollView>
      <View className="flex-row gap-3 border-line border-t bg-surface px-4 py-3">
        <View className="flex-1">
          <Button kind="soft" label="恢复默认" disabled={save.isBusy} onPress={reset} />
        </View>
        <View className="flex-1">
          <Button
            label="保存"
            busy={save.isBusy}
            onPress={() => form.submit(save.run, (error) => safeToast('error', error))}
          />
        </View>
      </View>
    </Screen>
  )
}
