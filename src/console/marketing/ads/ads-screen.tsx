import { useState } from 'react'
import { View } from 'react-native'
import { InboxPanel, InboxTopEntry } from '@/console/inbox'
import { ConsolePage, FailureNotice, Line, Loaded, Tabs, useOpened } from '@/console/kit'
import { catalogCities } from '@/console/shell'
import { ContentHint } from '@/content/console/content-hint'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { asOneOf } from '@/core/router/params'
import { useSafeSearchParams } from '@/core/router/safe-router'
import { AdEditor, type OpenedSlot } from './ad-editor'
import { adList, pendingAds } from './ad-requests'
import { AD_SLOTS, type AdSlot, reviewOf } from './ad-slot'
import { ReviewQueue } from './review-queue'
import { SlotCards } from './slot-cards'
import { useAdScope } from './use-ad-scope'

const PARAMS = { tab: asOneOf('review') }

export function AdminAds() {
  const scope = useAdScope()
  const [tab, setTab] = useState<'slots' | 'review'>(useSafeSearchParams(PARAMS).tab ?? 'slots')
  const editor = useOpened<OpenedSlot>()
  const ads = useScreenQuery(adList)
  const cities = useScreenQuery({ ...catalogCities, enabled: scope.isHq })
  const pending = useScreenQuery({ ...pendingAds, enabled: scope.mayReview })

  if (editor.item && !scope.isReadonly) {
    return <AdEditor slot={editor.item} scope={scope} cities={cities} onClose={editor.close} />
  }
  const waiting = pending.data?.length ? ` (${pending.data.length})` : ''
  return (
    <ConsolePage
      title="广告位管理"
      subtitle={`共 ${AD_SLOTS.length} 个广告位，全部归属家属端APP · 护理端无任何广告`}
    >
      <ContentHint description="这里管理的是家属端 APP 首页「优选组合套餐」下方的 3 个图文卡位，以及家政服务专区顶部轮播图。每个槽位的投放城市与审核状态见下方概览。">
        <Overview ads={ads.data} />
      </ContentHint>
      <InboxTopEntry boardKey="content" label="内容消息" />
      <Tabs
        label="广告位管理"
        value={tab}
        onChange={setTab}
        tabs={[
          { key: 'slots', label: '广告位列表' },
          scope.mayReview && { key: 'review', label: `加盟商广告审核${waiting}` },
        ]}
      >
        {tab === 'review' ? (
          <ReviewQueue query={pending} isReadonly={scope.isReadonly} />
        ) : (
          <Loaded query={ads}>
            {(all) => (
              <>
                <FailureNotice query={cities} title="城市列表加载失败" />
                <SlotCards ads={all} cities={cities.data} scope={scope} onEdit={editor.open} />
              </>
            )}
          </Loaded>
        )}
      </Tabs>
      <InboxPanel boardKey="content" title="广告管理 · 消息接收区" />
    </ConsolePage>
  )
}

function Overview({ ads }: { ads?: AdSlot[] }) {
  const stateOf = (ad?: AdSlot) =>
    ad ? `${ad.city_name || '全国'} · ${reviewOf(ad)?.text ?? '已通过'}` : '未配置'
  return (
    <View className="flex-row flex-wrap gap-2">
      {AD_SLOTS.map(({ code, name }) => (
        <View key={code} className="min-w-44 flex-1 rounded-md bg-surface px-3 py-1.5">
          <Line>{name}</Line>
          <Line quiet>{ads ? stateOf(ads.find(({ slot_code }) => slot_code === code)) : '—'}</Line>
        </View>
      ))}
    </View>
  )
}
