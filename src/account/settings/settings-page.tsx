import { useQueryClient } from '@tanstack/react-query'
import { type ComponentProps, type ReactNode, useState } from 'react'
import { ScrollView } from 'react-native'
import { AgreementViewerModal } from '@/auth/agreement-viewer-modal'
import { apiErrorText } from '@/core/api/api'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { safeRender } from '@/core/format/format'
import type { AppRole } from '@/core/logins/saved-logins'
import { allOf, type Loadable, QueryView } from '@/core/query/query-view'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { openExternal } from '@/core/shell/open-external'
import { Screen } from '@/core/ui/screen'
import { SettingsRow, SettingsSection } from '@/core/ui/settings-rows'
import { LoadingView } from '@/core/ui/state-views'
import { Text } from '@/core/ui/text'
import { useCurrentCity } from '@/device/city/current-city'
import { type PolicyAgreement, policyAgreements } from '@/domain/agreements/policy-agreements'
import type { SiteConfig } from '@/domain/home/site-config'
import { siteConfig } from '@/domain/home/use-site-watch'
import { useAuth } from '@/session/auth-context'
import { PageHeader } from '@/session/page-header'
import { ContactRow } from '@/support/contact-row'
import { SupportPhones } from '@/support/hotlines/hotlines'
import { useSignedIn } from '../use-signed-in'
import { LeaveButtons } from './leave-buttons'
import { PushSection } from './push-section'

type Props = {
  of: AppRole
  /** What the two sections show of the backend's: one line tells when any of it could not be read. */
  reads: Record<string, Loadable<unknown>>
  account: ReactNode
  general: ReactNode
} & Pick<ComponentProps<typeof LeaveButtons>, 'leavingNote'>

/** "设置" of both apps, around the two sections in which they differ. It is open to guests. */
export function SettingsPage({ of, reads, account, general, leavingNote }: Props) {
  const { isLoading } = useAuth()
  const site = useScreenQuery(siteConfig())
  const isSignedIn = useSignedIn(of)
  return (
    <Screen>
      <PageHeader title="设置" />
      {isLoading ? (
        <LoadingView />
      ) : (
        <ScrollView contentContainerClassName="gap-4 px-4 pt-2 pb-8">
          <QueryView inline query={allOf({ site, ...(isSignedIn && reads) })} loading={null}>
            {() => null}
          </QueryView>
          {account}
          <PushSection of={of} />
          {general}
          <SettingsSection title="客服与帮助">
            <ContactRow of={of} />
          </SettingsSection>
          <SupportPhones />
          <Policies />
          <About info={site.data?.platformInfo} withSite={of === 'family'} />
          <LeaveButtons of={of} leavingNote={leavingNote} />
        </ScrollView>
      )}
    </Screen>
  )
}

type LocateProps = { of: AppRole; loginHint: string; onSwitched?: (isOn: boolean) => void }

export function AutoLocateRow({ of, loginHint, onSwitched }: LocateProps) {
  const isSignedIn = useSignedIn(of)
  const { autoSuggest, setAutoSuggest } = useCurrentCity()
  async function handleAutoLocateChange(isOn: boolean) {
    if (!isSignedIn) return showAlert('请先登录', loginHint)
    await setAutoSuggest(isOn)
    onSwitched?.(isOn)
  }
  return (
    <SettingsRow
      icon="location-crosshairs"
      label="自动定位"
      desc={
        autoSuggest
          ? '已开启：按定位推荐本城市服务，服务仍由服务地址决定'
          : '已关闭：仅按服务地址提供服务'
      }
      switchValue={autoSuggest}
      onSwitchChange={(isOn) => void handleAutoLocateChange(isOn)}
    />
  )
}

function Policies() {
  const client = useQueryClient()
  const [shown, setShown] = useState<PolicyAgreement>()
  const openPolicy = useAction(
    async (slot: PolicyAgreement['slot']) =>
      (await client.fetchQuery(policyAgreements)).find((policy) => policy.slot === slot),
    {
      done: (policy) =>
        policy ? undefined : { title: '协议尚未发布', text: '内容正在准备中，请稍后再试' },
      failed: (error) => ({ title: '打开失败', text: apiErrorText(error) }),
      onDone: (policy) => setShown(policy),
      reload: false,
    },
  )
  return (
    <>
      <SettingsSection title="隐私与协议">
        <SettingsRow
          icon="user-shield"
          label="隐私政策"
          desc="个人信息的收集、使用与保护"
          onPress={() => void openPolicy.run('privacy')}
        />
        <SettingsRow
          icon="file-signature"
          label="用户协议"
          desc="平台服务条款与用户权利"
          onPress={() => void openPolicy.run('userAgreement')}
        />
      </SettingsSection>
      <AgreementViewerModal
        visible={shown !== undefined}
        name={shown?.name || '协议'}
        versionNo={shown?.versionNo ?? ''}
        summary={shown?.summary ?? ''}
        content={shown?.content ?? ''}
        onClose={() => setShown(undefined)}
      />
    </>
  )
}

function About({ info, withSite }: { info: SiteConfig['platformInfo']; withSite: boolean }) {
  const router = useSafeRouter()
  const [isOpen, setOpen] = useState(false)
  const siteUrl = withSite ? safeRender(info?.siteUrl) : ''
  const texts = [info?.agreementText, info?.filingText].map(safeRender).filter(Boolean)
  return (
    <SettingsSection title="关于">
      <SettingsRow
        icon="circle-info"
        label="关于晴禾乐居"
        desc="版本、协议、备案与客服信息"
        onPress={() => router.push('/about')}
      />
      <SettingsRow
        icon="file-lines"
        label="协议与备案信息"
        desc={isOpen ? '点击收起' : '点击查看'}
        arrow={false}
        onPress={() => setOpen(!isOpen)}
      />
      {isOpen ? (
        <Text className="px-4 pb-3 text-caption text-muted">{texts.join('\n')}</Text>
      ) : null}
      {siteUrl ? (
        <SettingsRow
          icon="globe"
          label="访问官网首页"
          desc="平台介绍与服务说明"
          onPress={() => void openExternal(siteUrl)}
        />
      ) : null}
      <SettingsRow
        icon="code-branch"
        label="当前版本"
        rightText={safeRender(info?.versionText)}
        arrow={false}
      />
    </SettingsSection>
  )
}
