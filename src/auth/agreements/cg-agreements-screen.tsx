import { type ReactNode, useState } from 'react'
import { ScrollView, View } from 'react-native'
import { inChina } from '@/core/format/china-time'
import { momentOf, versionLabel } from '@/core/format/format'
import { QueryView } from '@/core/query/query-view'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import type { StatusEntry } from '@/core/status/status'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Row, Rows } from '@/core/ui/row'
import { Screen } from '@/core/ui/screen'
import { StatusPill } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import { BackButton } from '@/session/back-button'
import { useRequireAuth } from '@/session/use-require-auth'
import type { LoginAgreement } from '../login-flow'
import { caregiverAgreements } from './agreement-requests'

export function CgAgreementsScreen() {
  const { ready } = useRequireAuth('caregiver', '/caregiver-login')
  return <Screen>{ready ? <Agreements /> : null}</Screen>
}

function Agreements() {
  const query = useScreenQuery(caregiverAgreements)
  const [openId, setOpenId] = useState<LoginAgreement['agreementId'] | null>(null)
  return (
    <View className="pb-8">
      <Header />
      <QueryView query={query}>
        {(lists) => (
          <View className="gap-6 px-4 pt-5">
            <AgreementList
              title="当前生效协议"
              emptyText="暂无生效协议"
              count={lists.effective.length}
            >
              {lists.effective.map((agreement) => {
                const { agreementId } = agreement
                const isOpen = agreementId === openId
                return (
                  <AgreementCard
                    key={agreementId}
                    agreement={agreement}
                    isOpen={isOpen}
                    onPress={() => setOpenId(isOpen ? null : agreementId)}
                  />
                )
              })}
            </AgreementList>
            <AgreementList
              title="历史签署记录"
              emptyText="暂无签署记录"
              count={lists.signed.length}
            >
              <Rows>
                {lists.signed.map(({ id, name, versionNo, signedAt }) => (
                  <Row
                    key={id}
                    title={name}
                    text={`签署版本 ${versionLabel(versionNo)}`}
                    end={<Text className="text-caption text-muted">{momentText(signedAt)}</Text>}
                  />
                ))}
              </Rows>
            </AgreementList>
          </View>
        )}
      </QueryView>
    </View>
  )
}

function Header() {
  const router = useSafeRouter()
  const ask = () =>
    router.push('/caregiver/chat', {
      prefill: '护理员需要签署哪些协议？接单规则是什么？',
      convScene: 'support',
    })
  return (
    <View className="gap-3 px-4 pt-3">
      <View className="flex-row">
        <BackButton />
      </View>
      <View className="gap-2 rounded-2xl bg-brand p-4">
        <View className="flex-row items-center justify-between gap-3">
          <View className="shrink">
            <Text className="text-caption text-surface">护理员工作台 · 服务协议</Text>
            <Text role="heading" className="text-headline font-bold text-surface">
              服务协议
            </Text>
          </View>
          <Button small kind="soft" icon="headset" label="问客服" onPress={ask} />
        </View>
        <Text className="text-surface">查看当前生效协议与历史签署记录</Text>
      </View>
    </View>
  )
}

type AgreementListProps = { title: string; emptyText: string; count: number; children: ReactNode }

function AgreementList({ title, emptyText, count, children }: AgreementListProps) {
  return (
    <View className="gap-3">
      <Text role="heading" className="text-lead font-bold">
        {title}
      </Text>
      {count > 0 ? (
        children
      ) : (
        <Card>
          <Text className="py-4 text-center text-muted">{emptyText}</Text>
        </Card>
      )}
    </View>
  )
}

const UNSIGNED: StatusEntry = { text: '未签署', tone: 'danger' }
const SIGNED: StatusEntry = { text: '已签署', tone: 'brand' }

type CardProps = { agreement: LoginAgreement; isOpen: boolean; onPress: () => void }

function AgreementCard({ agreement, isOpen, onPress }: CardProps) {
  const { name, versionNo, effectiveAt, content, signedAt } = agreement
  const status = signedAt ? SIGNED : UNSIGNED
  return (
    <Card flush>
      <Press
        label={`${name}，${status.text}`}
        aria-expanded={isOpen}
        onPress={onPress}
        className="flex-row items-center gap-3 p-4 active:bg-page"
      >
        <View className="min-w-0 flex-1 gap-1">
          <View className="flex-row flex-wrap items-center gap-2">
            <Text className="font-semibold">{name}</Text>
            <StatusPill status={status} />
          </View>
          <Text className="text-caption text-muted">
            {`版本 ${versionLabel(versionNo)} · 生效 ${momentText(effectiveAt)}`}
          </Text>
        </View>
        <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} tone="muted" size={14} />
      </Press>
      {isOpen ? (
        <View className="gap-3 border-t border-line p-4">
          <ScrollView nestedScrollEnabled className="max-h-[320px]">
            <View className="gap-2">
              {(content || '暂无协议内容').split('\n').map((paragraph, index) => (
                <Text key={index}>{paragraph}</Text>
              ))}
            </View>
          </ScrollView>
          {signedAt ? (
            <Text className="text-caption text-muted">本人签署于 {momentText(signedAt)}</Text>
          ) : null}
        </View>
      ) : null}
    </Card>
  )
}

/** "2026/3/5 08:30:00" in China; a text that is no date stays as it is. */
function momentText(moment: string | null | undefined) {
  if (!moment) return '—'
  const date = inChina(momentOf(moment))
  return date.isValid() ? date.format('YYYY/M/D HH:mm:ss') : moment
}
