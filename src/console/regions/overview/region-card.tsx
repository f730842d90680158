import { View } from 'react-native'
import { Figures, Inline, Line } from '@/console/kit'
import { fmtDateTime, fmtYuan, regionScopeLabel } from '@/core/format/format'
import { StatusPill, Tag } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import type { OverviewRow } from './overview-requests'
import { inChargeText, orgText, statusOf } from './overview-rules'

export function RegionCard({ row }: { row: OverviewRow }) {
  const isOn = !!row.is_enable
  return (
    <View className="gap-3">
      <View className={`border-l-4 pl-3 ${isOn ? 'border-brand' : 'border-faint'}`}>
        <Inline apart>
          <View className="shrink">
            <Text
              role="heading"
              aria-level={2}
              className={`text-lead font-semibold ${isOn ? '' : 'text-muted'}`}
            >
              {row.region_name}
            </Text>
            <Line quiet>{regionScopeLabel(row, '未标注区域')}</Line>
          </View>
          <StatusPill status={statusOf(row)} />
        </Inline>
      </View>
      <Inline>
        <Tag tone="muted" text={`负责人 ${inChargeText(row)}`} />
        <Tag tone="muted" text={`机构 ${orgText(row)}`} />
      </Inline>
      <Figures
        muted={!isOn}
        figures={[
          { label: '护工', value: row.caregiver_count },
          { label: '用户', value: row.user_count },
          { label: '订单', value: row.order_count },
          { label: 'GMV', value: fmtYuan(row.gmv), tone: 'price' },
          { label: '评价', value: row.review_count },
        ]}
      />
      <Line quiet>最近活动 {fmtDateTime(row.last_active_at)}</Line>
    </View>
  )
}
