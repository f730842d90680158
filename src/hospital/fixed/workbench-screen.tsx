import { ConsolePage, Grid, LinkCard, Notice, StatTiles } from '@/console/kit'
import { useLinkTo, useSafeRouter } from '@/core/router/safe-router'
import { Text } from '@/core/ui/text'

/** The tiles of the workbench, which reads no figures. */
const TILES = [
  { label: '今日工单数', value: '0', unit: '单', icon: 'clipboard-check' },
  { label: '待派单', value: '0', unit: '单', icon: 'route' },
  { label: '待质控', value: '0', unit: '单', icon: 'clipboard-list' },
  { label: '在途金额', value: '0.00', unit: '元', icon: 'money-bill-transfer' },
] as const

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
  const router = useSafeRouter()
  const linkTo = useLinkTo()
  return (
    <ConsolePage title="工作台" refreshLabel={false}>
      <Notice>医院主账号仅管理本机构医疗护理项目与工单；由签约医院持证医护提供医疗操作。</Notice>
      <StatTiles least={200} stats={TILES.map((tile) => ({ ...tile, note: '暂无数据' }))} />
      <Text role="heading" aria-level={2} className="pt-2 font-semibold">
        快捷入口
      </Text>
      <Grid least={200} most={SHORTCUTS.length}>
        {SHORTCUTS.map(({ path, icon, label, desc }) => (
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
