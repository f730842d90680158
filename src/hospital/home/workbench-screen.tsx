import { queryOptions } from '@tanstack/react-query'
import { ConsolePage, FailureNotice, Grid, LinkCard, Notice, StatTiles } from '@/console/kit'
import { canAccessHospitalRoute } from '@/console/shell/frame-parts'
import { read } from '@/core/api/request'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useLinkTo, useSafeRouter } from '@/core/router/safe-router'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Text } from '@/core/ui/text'
import { useAuth } from '@/session/auth-context'
import type { HospitalWorkbench } from './workbench-types'

const workbench = queryOptions({
  queryKey: ['hospital', 'workbench'],
  queryFn: () => read<HospitalWorkbench>('/api/v1/hospital/workbench'),
})

const TILES = [
  { key: 'today', label: '今日工单数', unit: '单', icon: 'clipboard-check' },
  { key: 'toDispatch', label: '待派单', unit: '单', icon: 'route' },
  { key: 'toCheck', label: '待质控', unit: '单', icon: 'clipboard-list' },
  { key: 'underWay', label: '在途金额', unit: '元', icon: 'money-bill-transfer' },
] as const satisfies {
  key: keyof HospitalWorkbench
  label: string
  unit: string
  icon: IconName
}[]

const SHORTCUTS = [
  { path: '/hospital/items', icon: 'list-check', label: '项目库', desc: '管理本机构医疗护理项目' },
  {
    path: '/hospital/dispatch',
    icon: 'route',
    label: '派单履约',
    desc: '查看本机构医疗工单并派单',
  },
  {
    path: '/hospital/orders',
    icon: 'clipboard-list',
    label: '工单留痕',
    desc: '医疗工单与执行留痕',
  },
  {
    path: '/hospital/settlement',
    icon: 'scale-balanced',
    label: '对账结算',
    desc: '查看金额汇总与结算',
  },
] as const

export function HospitalWorkbenchScreen() {
  const { profile } = useAuth()
  const router = useSafeRouter()
  const linkTo = useLinkTo()
  const figures = useScreenQuery(workbench)
  const shortcuts = SHORTCUTS.filter(({ path }) => canAccessHospitalRoute(profile, path))
  return (
    <ConsolePage title="工作台" refreshLabel={false}>
      <Notice>医院主账号仅管理本机构医疗护理项目与工单；由签约医院持证医护提供医疗操作。</Notice>
      <FailureNotice query={figures} />
      <StatTiles least={200} stats={TILES.map((tile) => tileOf(tile, figures.data))} />
      {shortcuts.length > 0 ? (
        <Text role="heading" aria-level={2} className="pt-2 font-semibold">
          快捷入口
        </Text>
      ) : null}
      <Grid least={200} most={SHORTCUTS.length}>
        {shortcuts.map(({ path, icon, label, desc }) => (
          <LinkCard
            key={path}
            icon={icon}
            title={label}
            desc={desc}
            {...linkTo(path)}
            onPress={() => router.replace(path)}
          />
        ))}
      </Grid>
    </ConsolePage>
  )
}

/** A tile waits for its figure with a dash; one that is not for this account goes. */
function tileOf({ key, ...tile }: (typeof TILES)[number], figures?: HospitalWorkbench) {
  const figure = figures?.[key]
  if (figures && figure === undefined) return undefined
  if (figure === undefined) return { ...tile, value: '—' }
  return { ...tile, value: key === 'underWay' ? figure.toFixed(2) : figure }
}
