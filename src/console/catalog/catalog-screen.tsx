import { useState } from 'react'
import { ConsolePage, Tabs, useHighlight } from '@/console/kit'
import { asId } from '@/core/router/params'
import { useSafeSearchParams } from '@/core/router/safe-router'
import type { HousekeepingBlock } from '@/domain/catalog/housekeeping'
import { AddonsTab } from './addons/addons-tab'
import { ALL_BLOCKS } from './biz-blocks'
import { CatalogDialogs } from './catalog-dialogs'
import { ComboRulesPanel } from './combo-rules/combo-rules-panel'
import { ConsultTab } from './consult/consult-tab'
import { HousekeepingTab } from './housekeeping/housekeeping-tab'
import { ZONE_VIEW } from './housekeeping/zone-view'
import { ItemsTab } from './items/items-tab'
import { useCatalogScope } from './use-catalog-scope'

type TabKey = 'items' | 'addons' | 'consult' | 'housekeeping'

/** The city that has nothing to sell yet: its authorisation opens at once. */
const PARAMS = { authorize: asId }

export function AdminCatalogScreen() {
  const { isHqEditor, isHq, isReadonly, hasHousekeeping } = useCatalogScope()
  const { authorize: cityId } = useSafeSearchParams(PARAMS)
  const mayAuthorize = isHqEditor && !isReadonly && cityId
  const [tab, setTab] = useState<TabKey>('items')
  // The filters are held here to outlast a visit to another tab.
  const [block, setBlock] = useState<number>()
  const [search, setSearch] = useState('')
  const [zoneView, setZoneView] = useState(ZONE_VIEW)
  /** The housekeeping tab opens with its editor on this block. */
  const [hkBlockToEdit, setHkBlockToEdit] = useState<HousekeepingBlock>()

  function goTo(key: TabKey, hkBlock?: HousekeepingBlock) {
    setTab(key)
    setHkBlockToEdit(hkBlock)
  }

  const { highlighted, highlight } = useHighlight()
  function showNew(id: number, itemBlock: number) {
    setTab('items')
    setSearch('')
    if (block !== ALL_BLOCKS) setBlock(itemBlock)
    highlight(id)
  }

  return (
    <ConsolePage title="服务目录与定价">
      <CatalogDialogs
        key={cityId}
        first={mayAuthorize ? { kind: 'batch-auth', cityId } : undefined}
        onCreated={showNew}
      >
        <Tabs<TabKey>
          label="服务目录"
          tabs={[
            { key: 'items', label: '服务项' },
            { key: 'addons', label: '加价&履约模板' },
            { key: 'consult', label: '居间业务' },
            hasHousekeeping && { key: 'housekeeping', label: '家政服务管理' },
          ]}
          value={tab}
          onChange={goTo}
        >
          {tab === 'housekeeping' ? (
            <ComboRulesPanel variant="hk" isHq={isHq} />
          ) : (
            isHqEditor && <ComboRulesPanel isHq={isHq} />
          )}
          {tab === 'items' && (
            <ItemsTab
              block={block}
              onBlock={setBlock}
              search={search}
              onSearch={setSearch}
              highlighted={highlighted}
              onConsultTab={() => goTo('consult')}
              onEditHkBlock={(hkBlock) => goTo('housekeeping', hkBlock)}
            />
          )}
          {tab === 'addons' && <AddonsTab />}
          {tab === 'consult' && <ConsultTab />}
          {tab === 'housekeeping' && (
            <HousekeepingTab view={zoneView} onView={setZoneView} blockToEdit={hkBlockToEdit} />
          )}
        </Tabs>
      </CatalogDialogs>
    </ConsolePage>
  )
}
