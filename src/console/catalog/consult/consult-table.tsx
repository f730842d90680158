import { type Column, Inline, Line, PlainTable, SavedNumber, Toggle } from '@/console/kit'
import { useAction } from '@/core/query/use-action'
import { Tag } from '@/core/ui/status-pill'
import { type ConsultChange, updateConsult } from '../catalog-requests'
import type { CatalogCity, ConsultBusiness } from '../catalog-types'
import { useOpenDialog } from '../open-dialog'
import { useCatalogScope } from '../use-catalog-scope'
import { capsLine, routeLines, scopeLine } from './consult-lines'

type Row = ConsultBusiness & { id: string }

type Props = {
  businesses: ConsultBusiness[]
  cities: CatalogCity[]
  /** A summary only tells the caps, and an inspection hides the controls. */
  isSummary?: boolean
}

export function ConsultTable({ businesses, cities, isSummary }: Props) {
  const { isHqEditor, isReadonly } = useCatalogScope()
  const open = useOpenDialog()
  const hasControls = isHqEditor && !(isSummary && isReadonly)
  const places: Column<Row> = {
    title: '城市与线路',
    width: 240,
    main: true,
    cell: (business) => (
      <>
        <Line tone={business.enabled ? 'ink' : 'muted'}>{scopeLine(business, cities)}</Line>
        {routeLines(business, cities).map((line) => (
          <Line key={line} quiet>
            {line}
          </Line>
        ))}
      </>
    ),
  }
  const caps = isHqEditor ? [isSummary ? CAPS : CAP_FIELDS] : []
  const actions = (business: Row) => [
    { label: '适用城市', onPress: () => open({ kind: 'consult-cities', business }) },
  ]
  return (
    <PlainTable
      label="居间业务"
      rows={businesses.map((business) => ({ ...business, id: business.biz_key }))}
      columns={[TITLE, places, ...caps, ...(hasControls ? [SWITCH] : [])]}
      actions={hasControls ? actions : undefined}
      actionsWidth={88}
    />
  )
}

const TITLE: Column<Row> = {
  title: '业务',
  width: 220,
  cell: ({ title, enabled }) => (
    <Inline>
      <Line strong tone={enabled ? 'ink' : 'muted'}>
        {title}
      </Line>
      {enabled ? null : <Tag text="已下架" tone="neutral" />}
    </Inline>
  ),
}

const CAPS: Column<Row> = {
  title: '管控上限',
  width: 280,
  cell: (business) => <Line quiet>{capsLine(business)}</Line>,
}

const CAP_FIELDS: Column<Row> = {
  title: '管控上限',
  width: 364,
  cell: (business) => <CapFields {...business} />,
}

const SWITCH: Column<Row> = {
  title: '上下架',
  width: 68,
  cell: (business) => <SaleSwitch {...business} />,
}

function CapFields({ biz_key, title, tech_rate_cap, tech_floor_cap }: ConsultBusiness) {
  // Each cap saves by itself: somebody who tabs to the other does not wait for the first.
  const save = useAction((change: ConsultChange) => updateConsult(biz_key, change), {
    failed: '保存失败',
    perInput: true,
  })
  return (
    <Inline>
      <Line quiet>费率上限</Line>
      <SavedNumber
        label={`${title} 费率上限`}
        placeholder="15"
        suffix="%"
        most={100}
        value={tech_rate_cap}
        onSave={(techRateCap) => save.run({ techRateCap })}
      />
      <Line quiet>｜ 保底上限</Line>
      <SavedNumber
        label={`${title} 保底上限`}
        placeholder="8"
        suffix="元"
        value={tech_floor_cap}
        onSave={(techFloorCap) => save.run({ techFloorCap })}
      />
    </Inline>
  )
}

function SaleSwitch({ biz_key, title, enabled }: ConsultBusiness) {
  const toggle = useAction((isOn: boolean) => updateConsult(biz_key, { enabled: isOn }), {
    failed: '操作失败',
  })
  return <Toggle label={`上架 ${title}`} value={enabled} onChange={toggle.run} />
}
