import { useState } from 'react'
import { ScrollView, View } from 'react-native'
import { AgreementViewerModal } from '@/auth/agreement-viewer-modal'
import { inChina } from '@/core/format/china-time'
import { allOf, QueryView } from '@/core/query/query-view'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { openExternal } from '@/core/shell/open-external'
import { DetailCard, NamedValue } from '@/core/ui/detail-card'
import { Icon } from '@/core/ui/icon/icon'
import { Screen } from '@/core/ui/screen'
import { SettingsRow, SettingsSection } from '@/core/ui/settings-rows'
import { SmartImage } from '@/core/ui/smart-image'
import { Text } from '@/core/ui/text'
import { type PolicyAgreement, policyAgreements } from '@/domain/agreements/policy-agreements'
import { COMPANY_NAME, type SiteConfig } from '@/domain/home/site-config'
import { siteConfig } from '@/domain/home/use-site-watch'
import { PageHeader } from '@/session/page-header'
import { SupportPhones } from '../hotlines/hotlines'
import { brand } from './about-requests'

type Info = NonNullable<SiteConfig['platformInfo']>

/** Tells who the app is and who runs it. Both apps show it, to guests too. */
export function AboutPage() {
  const query = allOf({
    brand: useScreenQuery(brand),
    site: useScreenQuery(siteConfig()),
    policies: useScreenQuery(policyAgreements),
  })
  return (
    <Screen>
      <PageHeader title="关于" />
      <ScrollView contentContainerClassName="gap-3 px-4 pt-2 pb-8">
        <QueryView query={query}>
          {({ brand, site, policies }) => {
            const info = site.platformInfo ?? {}
            const intro = info.intro || info.aboutText
            const company = info.companyName || COMPANY_NAME
            return (
              <>
                <Identity name={brand.app_name || '晴禾乐居'} icon={brand.icon_url} info={info} />
                {intro ? (
                  <DetailCard title="功能介绍">
                    <Text>{intro}</Text>
                  </DetailCard>
                ) : null}
                <Links {...info} />
                <SupportPhones cityId={null} />
                <Policies policies={policies} />
                <Filing {...info} companyName={company} />
                <Text className="pt-3 text-center text-caption text-muted">
                  {`© ${info.copyrightYears || inChina().year()} ${company} 版权所有`}
                </Text>
              </>
            )
          }}
        </QueryView>
      </ScrollView>
    </Screen>
  )
}

function Identity({ name, icon, info }: { name: string; icon?: string; info: Info }) {
  return (
    <View className="items-center gap-1 py-4">
      {icon ? (
        <SmartImage uri={icon} className="size-21 rounded-3xl" />
      ) : (
        <View className="size-21 items-center justify-center rounded-3xl bg-brand">
          <Icon name="leaf" tone="surface" size={40} />
        </View>
      )}
      <Text className="pt-2 text-headline font-bold">{name}</Text>
      {info.slogan ? <Text className="text-center text-muted">{info.slogan}</Text> : null}
      {info.versionText ? (
        <Text className="text-caption text-muted">{info.versionText}</Text>
      ) : null}
    </View>
  )
}

function Links({ rateUrl, feedbackUrl, feedbackText, siteUrl }: Info) {
  const links = (
    [
      [rateUrl, 'star', '去评分', '到应用商店为我们打分'],
      [feedbackUrl, 'flag', '投诉入口', feedbackText || '投诉建议与问题上报'],
      [siteUrl, 'globe', '访问官网首页', siteUrl],
    ] as const
  ).filter(([url]) => url)
  if (links.length === 0) return null
  return (
    <SettingsSection>
      {links.map(([url = '', icon, label, desc]) => (
        <SettingsRow
          key={label}
          icon={icon}
          label={label}
          desc={desc}
          onPress={() => void openExternal(url)}
        />
      ))}
    </SettingsSection>
  )
}

const nameOf = ({ name, key }: PolicyAgreement) => name || key || '未命名协议'

function Policies({ policies }: { policies: PolicyAgreement[] }) {
  const [open, setOpen] = useState<PolicyAgreement>()
  if (policies.length === 0) return null
  return (
    <>
      <SettingsSection title="协议">
        {policies.map((policy, at) => (
          <SettingsRow
            key={policy.slot ?? policy.id ?? at}
            icon="file-lines"
            label={nameOf(policy)}
            onPress={() => setOpen(policy)}
          />
        ))}
      </SettingsSection>
      {open ? (
        <AgreementViewerModal
          visible
          name={nameOf(open)}
          versionNo={open.versionNo ?? ''}
          summary={open.summary ?? ''}
          content={open.content ?? ''}
          onClose={() => setOpen(undefined)}
        />
      ) : null}
    </>
  )
}

function Filing(info: Info) {
  const rows = [
    ['ICP 备案号', info.icpNo],
    ['公安备案号', info.policeNo],
    ['算法备案号', info.algorithmNo],
    ['公司主体', info.companyName],
    ['统一社会信用代码', info.creditCode],
  ] as const
  return (
    <DetailCard title="备案信息">
      {rows.map(([name, value]) =>
        value ? (
          <NamedValue key={name} name={name}>
            <Text selectable className="flex-1 text-right">
              {value}
            </Text>
          </NamedValue>
        ) : null,
      )}
    </DetailCard>
  )
}
