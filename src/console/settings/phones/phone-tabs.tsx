import { useState } from 'react'
import { FailureNotice, Line, Loaded, PanelShell, Section, Tabs } from '@/console/kit'
import { isHqAccount } from '@/console/shell'
import { inDialog } from '@/core/form/use-form'
import { MOST_PHONES } from '@/core/limits'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useAuth } from '@/session/auth-context'
import { useVisitForm } from '../use-visit-form'
import { cityOrgs, phoneList, savePhones } from './phone-requests'
import { PhoneRows } from './phone-rows'
import { hasBlankPhone, LABEL_LENGTH, NEW_PHONE, trimmedPhones } from './phone-rules'
import type { PhoneForm, PhoneScope } from './phone-types'

type Props = { isHq: boolean; accountType?: string; adminRole?: string }

/** The list of a tab: a city's by its id, headquarters', or that of the account's own city. */
type TabKey = number | 'hq' | 'own'

const CITY_TABS = [
  { key: 'own', label: '本城市客服' },
  { key: 'hq', label: '平台总部（只读）' },
] as const

/** The hotline lists on the brand page, one tab each. */
export function SupportPhonesAdmin({ isHq, accountType, adminRole }: Props) {
  const { profile } = useAuth()
  const orgs = useScreenQuery({ ...cityOrgs, enabled: isHq })
  const [tab, setTab] = useState<TabKey>(isHq || isHqAccount(profile) ? 'hq' : 'own')
  const cities = (orgs.data ?? []).map(({ id, name }) => ({ key: id, label: name }))
  const owner = tab === 'hq' ? '平台总部' : cities.find(({ key }) => key === tab)?.label
  return (
    <Tabs<TabKey>
      label="客服电话分组"
      tabs={isHq ? [{ key: 'hq', label: '平台总部' }, ...cities] : CITY_TABS}
      value={tab}
      onChange={setTab}
    >
      <FailureNotice query={orgs} title="城市列表加载失败" />
      {tab === 'own' && isHqAccount(profile) ? (
        // Staff of headquarters who get no city tabs have no city of their own either.
        <Section icon="phone-volume" title="本城市客服电话" note="由平台总部统一维护，仅可查看">
          <Line tone="muted">请先选择要管理的城市加盟商</Line>
        </Section>
      ) : (
        <ListCard
          title={`${owner ?? '本城市'}客服电话`}
          scope={
            tab === 'hq' ? { scope: 'hq' } : { scope: 'city', cityId: tab === 'own' ? null : tab }
          }
          editable={accountType === 'super_admin' || (tab !== 'hq' && adminRole === 'city_manager')}
        />
      )}
    </Tabs>
  )
}

type CardProps = { title: string; scope: PhoneScope; editable: boolean }

function ListCard({ title, scope, editable }: CardProps) {
  const list = useScreenQuery(phoneList(scope))
  const form = useVisitForm<PhoneForm>(list.data ?? { phones: [] }, ({ phones }) => ({
    phones: hasBlankPhone(phones) ? '存在未填写号码的条目，请补全或删除' : undefined,
  }))
  const save = useAction(
    (sent: PhoneForm) => savePhones({ ...scope, phones: trimmedPhones(sent.phones) }, sent.version),
    {
      done: { title: '已保存', text: '客服电话配置已更新，各端刷新后即时生效' },
      failed: '保存失败',
      onDone: (_, sent) => form.markSaved(sent),
    },
  )
  const count = form.values.phones.length
  return (
    <PanelShell
      icon="phone-volume"
      title={title}
      form={form}
      desc={
        editable
          ? '排序靠前优先展示；号码必填、备注标签选填；保存后四端刷新即时生效'
          : '由平台总部统一维护，仅可查看'
      }
      editable={editable}
      saving={save.isBusy}
      saveWords={{ label: '保存该组配置' }}
      onSave={list.data && (() => form.submit(save.run, inDialog))}
    >
      <Loaded query={list}>
        {() => (
          <PhoneRows
            ordered
            caption={`${count}/${MOST_PHONES} 条`}
            disabled={!editable}
            empty={`该组暂无客服电话${editable ? '，可点击下方按钮添加' : ''}`}
            add={count < MOST_PHONES ? { label: '添加号码', row: () => NEW_PHONE } : []}
            placeholders={{ phone: '电话号码', label: '备注标签（选填）' }}
            labelLength={LABEL_LENGTH}
            {...form.choice('phones')}
          />
        )}
      </Loaded>
    </PanelShell>
  )
}
