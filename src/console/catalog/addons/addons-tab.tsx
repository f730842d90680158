import {
  type Column,
  EmptyState,
  Line,
  Loaded,
  Notice,
  PlainTable,
  SavedNumber,
  TableCard,
  Toggle,
} from '@/console/kit'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { catalogSnapshot, updateAddon } from '../catalog-requests'
import type { AddonTemplate } from '../catalog-types'
import { useCatalogScope } from '../use-catalog-scope'

const NOTE =
  '加价规则为全国履约基准模板，下单即快照锁定；夜间/节假日由系统自动识别并计入履约资金池。' +
  '城市加盟商仅可在基准范围内下调本地系数，保存后实时同步家属端报价与护理员端履约收入'

export function AddonsTab() {
  const snapshot = useScreenQuery(catalogSnapshot)
  return (
    <>
      <Notice tone="muted">{NOTE}</Notice>
      <Loaded query={snapshot}>
        {({ addons }) => (
          <TableCard>
            {addons?.length ? (
              <PlainTable label="加价模板" rows={addons} columns={COLUMNS} />
            ) : (
              <EmptyState />
            )}
          </TableCard>
        )}
      </Loaded>
    </>
  )
}

const COLUMNS: Column<AddonTemplate>[] = [
  { title: '名称', width: 200, cell: ({ name }) => <Line strong>{name}</Line> },
  {
    title: '说明',
    width: 280,
    main: true,
    cell: ({ description }) => <Line tone="muted">{description}</Line>,
  },
  { title: '基准值', width: 160, cell: (addon) => <Value {...addon} /> },
  { title: '启用', width: 68, cell: (addon) => <Enabled {...addon} /> },
]

const failed = { title: '操作失败', otherwise: '仅总部可操作' }

function Value({ id, name, type, value }: AddonTemplate) {
  const { isHqEditor } = useCatalogScope()
  const save = useAction((to: number) => updateAddon(id, { value: to }), { failed, perInput: true })
  return (
    <SavedNumber
      label={name}
      suffix={type === 'percent' ? '%' : '元'}
      editable={isHqEditor}
      blank={0}
      value={value}
      onSave={save.run}
    />
  )
}

function Enabled({ id, name, enabled }: AddonTemplate) {
  const { isHqEditor } = useCatalogScope()
  const toggle = useAction((isOn: boolean) => updateAddon(id, { enabled: isOn }), { failed })
  return (
    <Toggle label={`启用 ${name}`} disabled={!isHqEditor} value={enabled} onChange={toggle.run} />
  )
}
