import type { ReactNode } from 'react'
import { View } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Text } from '@/core/ui/text'

interface Meta {
  tab_key?: string
  description?: string
  contraindication?: string
  consent_note?: string
}

interface Item {
  name?: string
  description?: string
  sub_type?: string
}

type Props = {
  /** The item's `item_meta`. */
  meta?: Meta | null
  item?: Item | null
  expanded: boolean
  onToggle: () => void
  /** Stands below the notes. */
  extraNotes?: ReactNode
}

/** Says what a service consists of and what the family has to know before it books. */
export function ServiceDetailPanel({ meta, item, expanded, onToggle, extraNotes }: Props) {
  const action = expanded ? '收起详情' : '查看服务详情与告知'
  return (
    <View>
      <Press
        label={item?.name ? `${action}：${item.name}` : action}
        aria-expanded={expanded}
        onPress={onToggle}
        className="flex-row items-center gap-1.5"
      >
        <Text className="text-caption text-muted">{action}</Text>
        <Icon name={expanded ? 'chevron-up' : 'chevron-down'} tone="muted" size={10} />
      </Press>
      {expanded && (
        <View className="mb-3 gap-3 rounded-xl bg-page p-3">
          {notesOf(meta, item).map(([caption, text]) => (
            <View key={caption} className="gap-0.5">
              <Text className="font-semibold">{caption}</Text>
              <Text>{text}</Text>
            </View>
          ))}
          {extraNotes}
        </View>
      )}
    </View>
  )
}

const CAUTIONS =
  '请确认服务人员身份与服务资质；服务前请核对服务范围；居家环境无法满足安全与服务条件时，服务人员可拒绝提供服务。'
const CONSENT = '服务内容与费用以订单页为准；如遇紧急情况请及时就医。'

function notesOf(meta: Props['meta'], item: Props['item']) {
  // Services with a section of their own are described by hand: nothing general may fill a gap.
  const or = (general: string) => (meta?.tab_key ? '暂无' : general)
  return [
    ['项目简介', meta?.description || or(buildNeutralDesc(item))],
    ['禁忌与注意事项', meta?.contraindication || or(CAUTIONS)],
    ['知情告知', meta?.consent_note || or(CONSENT)],
  ] as const
}

function buildNeutralDesc(item?: Item | null): string {
  if (!item) return '暂无'
  if (item.description) return item.description
  const kind = item.sub_type ? `（${item.sub_type}）` : ''
  return `${item.name || '本服务'}${kind}：由平台合作服务方提供，具体服务内容与范围以订单确认为准。`
}
