import { useSafeRouter } from '@/core/router/safe-router'
import { SettingsRow } from '@/core/ui/settings-rows'
import { AccountMenu } from '@/session/account-menu'

const ROWS = [
  ['calendar-week', '排班与请假', '每周可服务时段与请假申请', '/caregiver/schedule'],
  ['graduation-cap', '培训考核', '待考 / 补考 / 成绩记录', '/caregiver/exams'],
  ['star', '服务评价', '家属评分与评价内容查看', '/caregiver/review'],
  ['calendar-check', '预约单', '提前认领未来日期的服务单', '/appointments'],
  ['map-location-dot', '服务地图', '在地图上查看工单位置', '/caregiver/map'],
  ['clipboard-list', '护理计划', '所服务老人的月度护理计划', '/caregiver/care-plans'],
] as const

export function CgWorkScreen() {
  const router = useSafeRouter()
  return (
    <AccountMenu
      of="caregiver"
      title="排班与考核"
      guest={{
        icon: 'calendar-week',
        title: '登录后查看排班与考核',
        desc: '登录后可管理排班请假、培训考核与服务评价',
      }}
    >
      {ROWS.map(([icon, label, desc, path]) => (
        <SettingsRow
          key={label}
          icon={icon}
          label={label}
          desc={desc}
          onPress={() => router.push(path)}
        />
      ))}
    </AccountMenu>
  )
}
