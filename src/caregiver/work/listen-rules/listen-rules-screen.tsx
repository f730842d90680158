import { useNavigation } from 'expo-router'
import { type ReactNode, useState } from 'react'
import { ScrollView, View } from 'react-native'
import { apiErrorText } from '@/core/api/api'
import { Alert } from '@/core/dialogs/dialog-bus'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { safeToast } from '@/core/toast/toast'
import { Button } from '@/core/ui/button'
import { Screen } from '@/core/ui/screen'
import { ErrorView, LoadingView } from '@/core/ui/state-views'
import { useSending } from '@/core/use-sending'
import { PageHeader } from '@/session/page-header'
import { useIsCaregiver } from '../use-is-caregiver'
import { listenForm, saveListenRules } from './listen-requests'
import { LISTEN_RULES_DEFAULT, type ListenForm, rulesOf } from './listen-rules'
import { RuleCards } from './rule-cards'

export function CgListenRulesScreen() {
  const isCaregiver = useIsCaregiver()
  const saved = useScreenQuery({ ...listenForm(), enabled: isCaregiver })
  if (!isCaregiver) return <Screen />

  // Never a form of rules that were read earlier: saving it would write them over newer ones.
  if (saved.isSuccess && !saved.isFetching) return <RulesEditor saved={saved.data} />
  return (
    <Page>
      {saved.error && !saved.isFetching ? (
        <ErrorView text={apiErrorText(saved.error)} onRetry={() => void saved.refetch()} />
      ) : (
        <LoadingView />
      )}
    </Page>
  )
}

function RulesEditor({ saved }: { saved: ListenForm }) {
  const router = useSafeRouter()
  const navigation = useNavigation()
  const [form, setForm] = useState(saved)
  const { isSending, send } = useSending()

  const reset = () =>
    Alert.alert('恢复默认', '将清空全部听单设置，恢复为「不限」。', [
      { text: '取消', style: 'cancel' },
      { text: '恢复默认', style: 'destructive', onPress: () => setForm(LISTEN_RULES_DEFAULT) },
    ])

  async function save() {
    const rules = rulesOf(form)
    if (!rules) return safeToast('error', '单笔最低金额需为不小于 0 的数字')
    try {
      await saveListenRules(rules)
    } catch (error) {
      return safeToast('error', apiErrorText(error))
    }
    safeToast('success', '听单设置已保存')
    // Who has left meanwhile is not sent a second step back.
    if (!navigation.isFocused()) return
    router.backOr('/caregiver/home')
  }

  return (
    <Page
      bar={
        <View className="flex-row gap-3 border-line border-t bg-surface px-4 py-3">
          <View className="flex-1">
            <Button kind="soft" label="恢复默认" disabled={isSending} onPress={reset} />
          </View>
          <View className="flex-1">
            <Button label="保存" busy={isSending} onPress={() => void send(save)} />
          </View>
        </View>
      }
    >
      <RuleCards form={form} onChange={(part) => setForm((held) => ({ ...held, ...part }))} />
    </Page>
  )
}

function Page({ children, bar }: { children: ReactNode; bar?: ReactNode }) {
  return (
    <Screen>
      <PageHeader title="听单设置" />
      <ScrollView contentContainerClassName="gap-3 px-4 pt-1 pb-6">{children}</ScrollView>
      {bar}
    </Screen>
  )
}
