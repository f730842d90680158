import { View } from 'react-native'
import { CardGrid, ConsolePage, Line, useOpened, useWholeList } from '@/console/kit'
import { useInspect, useMay } from '@/console/shell'
import { MALL_EDITORS } from '@/console/shell/rights'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Tag } from '@/core/ui/status-pill'
import type { HousekeepingStaffProfile } from '../../showcase/staff-profile'
import { Portrait } from './portrait'
import { StaffDialog } from './staff-dialog'
import { NEW_STAFF } from './staff-form'
import { staffList } from './staff-requests'

/** The housekeepers whom the family app presents, city by city. */
export function AdminHkStaffScreen() {
  const inspection = useInspect()
  const isReadonly = !useMay()(MALL_EDITORS) || inspection.isReadonly
  const list = useWholeList(useScreenQuery(staffList), (all) => all, {}, { pageSize: 24 })
  const editor = useOpened<Partial<HousekeepingStaffProfile>>()
  const openCreate = () => editor.open(NEW_STAFF)
  return (
    <ConsolePage
      title="家政服务人员"
      subtitle="维护上架人员资料（归属城市 / 照片 / 评分单量），APP 家政专区实时可见"
      actions={[
        !isReadonly && { label: '新增人员', icon: 'plus', kind: 'primary', onPress: openCreate },
      ]}
    >
      <CardGrid
        label="家政服务人员"
        list={list}
        least={260}
        empty="暂无家政服务人员"
        emptyIcon="users"
        emptyHint={isReadonly ? undefined : '点击右上角「新增人员」开始维护'}
        card={(staff) => <StaffCard staff={staff} />}
        actions={(staff) => [!isReadonly && { label: '编辑', onPress: () => editor.open(staff) }]}
      />
      {editor.item && <StaffDialog staff={editor.item} onClose={editor.close} />}
    </ConsolePage>
  )
}

function StaffCard({ staff }: { staff: HousekeepingStaffProfile }) {
  const { name, cityId, cityName, years, rating, ordersDone } = staff
  return (
    <View className="flex-row items-center gap-3">
      <View>
        <Portrait uri={staff.avatar} />
        {staff.status === 'off' && (
          <View className="absolute top-0 left-0">
            <Tag text="已下架" tone="neutral" solid />
          </View>
        )}
      </View>
      <View className="flex-1 gap-1">
        <Line strong lines={1}>
          {name}
        </Line>
        <Line tone="muted">{`${cityName || `城市#${cityId}`} · 从业 ${years ?? 0} 年`}</Line>
        <Line tone="muted">{`评分 ${rating?.toFixed(1) ?? '—'} · 单量 ${ordersDone ?? '—'}`}</Line>
      </View>
    </View>
  )
}
