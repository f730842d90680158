import { useState } from 'react'
import { InboxPanel, InboxTopEntry } from '@/console/inbox'
import { ConsolePage, Tabs } from '@/console/kit'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { ExpiringTab } from './expiring-tab'
import { reviewLists } from './workbench-requests'

type TabKey =
  'caregivers' | 'liveness' | 'liveness_dispatch' | 'hospital_certs' | 'expiring' | 'settings'

export function AdminReviewScreen() {
  const [tab, setTab] = useState<TabKey>('expiring')
  const lists = useScreenQuery(reviewLists)
  const tabs: { key: TabKey; label: string }[] = [{ key: 'expiring', label: '证书到期预警' }]
  return (
    <ConsolePage
      title="资质审核工作台"
      beside={<InboxTopEntry boardKey="qualification" label="资质消息" />}
    >
      <Tabs label="资质审核工作台" tabs={tabs} value={tab} onChange={setTab}>
        {tab === 'expiring' && <ExpiringTab lists={lists} />}
      </Tabs>
      <InboxPanel boardKey="qualification" title="资质审核 · 消息接收区" />
    </ConsolePage>
  )
}
