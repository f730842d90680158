import { useState } from 'react'
import { View } from 'react-native'
import { Card } from '@/core/ui/card'
import { Gradually } from '@/core/ui/gradually'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Text } from '@/core/ui/text'
import type { CatalogItem } from '@/domain/catalog/catalog-item'
import type { CatalogEntry, CatalogSection } from '@/domain/catalog/taxonomy'
import type { TravelRoute } from '../catalog-requests'
import { canCombine } from './combination-rules'
import { ConsultCard, MallCard } from './fixed-entries'
import { ServiceRow } from './service-row'

/** How each consult business shows, by its key. */
export type ConsultConfigs = Record<string, { visible: boolean; travelRoutes: TravelRoute[] }>

interface SectionsProps {
  consultConfigs?: ConsultConfigs
  /** The ticked ids. */
  multiSelected: readonly number[]
  /** Whether every section is open and stays so. */
  forceOpen: boolean
  onToggleMulti: (item: CatalogItem) => void
  /** Why an item cannot be ticked now. */
  lockReasonOf: (item: CatalogItem) => string | undefined
  onLockedPress: (item: CatalogItem, reason: string) => void
  /** Opens an item that is not ticked but booked alone. */
  onPressService: (item: CatalogItem) => void
  onPressConsult: (key: string) => void
  onPressMall: (category: string) => void
}

/** The sections without the businesses that a city does not offer. */
export const withoutHidden = (sections: readonly CatalogSection[], configs?: ConsultConfigs) =>
  sections.map((section) => ({
    ...section,
    items: section.items.filter(
      (entry) => entry.kind !== 'consult' || configs?.[entry.key]?.visible !== false,
    ),
  }))

export function ServiceSections({
  sections,
  ...rest
}: SectionsProps & { sections: readonly CatalogSection[] }) {
  return sections.map((section, index) => (
    <SectionPanel key={section.key} section={section} defaultOpen={index === 0} {...rest} />
  ))
}

type PanelProps = SectionsProps & { section: CatalogSection; defaultOpen: boolean }

function SectionPanel({ section, defaultOpen, ...rest }: PanelProps) {
  const { multiSelected, forceOpen } = rest
  const [wasOpened, setWasOpened] = useState(defaultOpen)
  const isOpen = forceOpen || wasOpened
  const { title, desc, items } = section
  const ticked = items.filter(
    (entry) => entry.kind === 'service' && multiSelected.includes(entry.raw.id),
  ).length

  const heading = (
    <View className="flex-row items-center gap-3 px-4 py-3">
      <View className="flex-1">
        <Text role="heading" className="text-lead font-bold">
          {title}
        </Text>
        {desc ? (
          <Text numberOfLines={isOpen ? undefined : 1} className="text-caption text-muted">
            {desc}
          </Text>
        ) : null}
      </View>
      {ticked > 0 && (
        <View className="rounded-full bg-brand-soft px-2.5 py-0.5">
          <Text className="text-caption font-semibold text-brand">已选{ticked}</Text>
        </View>
      )}
      {!forceOpen && <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} tone="muted" size={14} />}
    </View>
  )

  return (
    <Card flush>
      {forceOpen ? (
        heading
      ) : (
        <Press
          label={ticked > 0 ? `${title}，已选${ticked}` : title}
          aria-expanded={isOpen}
          onPress={() => setWasOpened(!isOpen)}
        >
          {heading}
        </Press>
      )}
      {isOpen && <Entries section={section} {...rest} />}
    </Card>
  )
}

function Entries({ section, ...rest }: SectionsProps & { section: CatalogSection }) {
  const { consultConfigs, lockReasonOf, multiSelected } = rest
  const [openIds, setOpenIds] = useState<readonly number[]>([])
  const toggleExpand = (id: number) =>
    setOpenIds((ids) => (ids.includes(id) ? ids.filter((one) => one !== id) : [...ids, id]))

  function renderItem(entry: CatalogEntry, before?: CatalogEntry) {
    if (entry.kind === 'mall') {
      const { title, category } = entry
      return <MallCard key={title} entry={entry} onPress={() => rest.onPressMall(category)} />
    }
    if (entry.kind === 'consult') {
      const { key } = entry
      const routes = key === 'consult-travel' ? consultConfigs?.[key]?.travelRoutes : undefined
      return (
        <ConsultCard
          key={key}
          entry={entry}
          routes={routes}
          onPress={() => rest.onPressConsult(key)}
        />
      )
    }
    const { raw: record, group } = entry
    const isTickable = section.multi === true || canCombine(record)
    const reason = isTickable ? lockReasonOf(record) : undefined
    const handleCheckboxPress = () =>
      reason ? rest.onLockedPress(record, reason) : rest.onToggleMulti(record)
    const groupBefore = before?.kind === 'service' ? before.group : undefined
    return (
      <View key={record.id} className="border-t border-line">
        {section.multi && group && group !== groupBefore ? (
          <Text className="px-4 pt-3 text-caption font-semibold text-brand">{group}</Text>
        ) : null}
        <ServiceRow
          entry={entry}
          record={record}
          box={
            !isTickable
              ? undefined
              : reason
                ? 'locked'
                : multiSelected.includes(record.id)
                  ? 'ticked'
                  : 'empty'
          }
          onPress={isTickable ? handleCheckboxPress : () => rest.onPressService(record)}
          expanded={openIds.includes(record.id)}
          onToggle={() => toggleExpand(record.id)}
        />
      </View>
    )
  }

  if (section.items.length === 0) {
    return <Text className="px-4 pb-4 text-muted">暂无上架服务</Text>
  }
  return (
    <Gradually first={4} step={6}>
      {section.items.map((entry, index) => renderItem(entry, section.items[index - 1]))}
    </Gradually>
  )
}
