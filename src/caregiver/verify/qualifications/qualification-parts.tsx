import type { ComponentProps, ReactNode } from 'react'
import { View } from 'react-native'
import { showActions } from '@/core/dialogs/dialog-bus'
import { safeArray } from '@/core/format/safe'
import type { StatusEntry } from '@/core/status/status'
import { Button } from '@/core/ui/button'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Icon } from '@/core/ui/icon/icon'
import { StatusPill } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import type { QualificationItem } from './qualification-types'

const ITEM_STATUS = new Map<string, StatusEntry>([
  ['approved', { text: '已通过', tone: 'brand' }],
  ['uploaded', { text: '已上传', tone: 'brand' }],
  ['pending', { text: '审核中', tone: 'warning' }],
  ['rejected', { text: '已驳回', tone: 'danger' }],
  ['missing', { text: '未上传', tone: 'neutral' }],
  ['expired', { text: '已过期', tone: 'danger' }],
])

export const StatusBadge = ({ status }: { status: string }) => (
  <StatusPill status={ITEM_STATUS.get(status) ?? status} />
)

type RowProps = {
  title: ReactNode
  tag?: ReactNode
  /** Takes the place of `detail`. */
  rejectReason?: string | null
  detail?: string
  status: string
  action?: Pick<ComponentProps<typeof Button>, 'label' | 'onPress' | 'kind' | 'disabled'>
}

/** One paper: what it is, how it stands, and the button that moves it on. */
export function PaperRow({ title, tag, rejectReason, detail, status, action }: RowProps) {
  return (
    <View className="flex-row items-center gap-2">
      <View className="min-w-0 flex-1 gap-1">
        <View className="flex-row flex-wrap items-center gap-x-2 gap-y-1">
          <Text className="shrink font-semibold">{title}</Text>
          {tag}
          {action ? <StatusBadge status={status} /> : null}
        </View>
        {rejectReason ? (
          <Text className="text-danger">驳回原因：{rejectReason}</Text>
        ) : detail ? (
          <Text className="text-caption text-muted">{detail}</Text>
        ) : null}
      </View>
      {action ? <Button small kind="soft" {...action} /> : <StatusBadge status={status} />}
    </View>
  )
}

export type OnUpload = (item: QualificationItem) => void

export function QualItemRow({ item, onUpload }: { item: QualificationItem; onUpload: OnUpload }) {
  const sharing = safeArray(item.workerTypes)
  const isApproved = item.status === 'approved'
  return (
    <PaperRow
      title={item.label}
      tag={
        <Text className={item.required ? 'text-danger' : 'text-caption text-muted'}>
          {item.required ? '*' : '选填'}
        </Text>
      }
      rejectReason={item.rejectReason}
      detail={
        sharing.length > 1
          ? `${sharing.join('、')} 共用，上传一次即可`
          : item.hint || '按要求上传并通过审核'
      }
      status={item.status}
      action={{
        label: isApproved ? '重新上传' : '上传',
        kind: isApproved ? 'quiet' : 'soft',
        onPress: () => onUpload(item),
      }}
    />
  )
}

type HeadingProps = { title: string; note?: string; children?: ReactNode }

export function Heading({ title, note, children }: HeadingProps) {
  return (
    <View className="flex-row items-center gap-2">
      <View className="min-w-0 flex-1 flex-row flex-wrap items-baseline gap-x-2">
        <Text role="heading" className="text-lead font-bold">
          {title}
        </Text>
        {note ? <Text className="text-caption text-muted">{note}</Text> : null}
      </View>
      {children}
    </View>
  )
}

type CardHeadProps = { icon: IconName; title: string; line: string; children: ReactNode }

export function CardHead({ icon, title, line, children }: CardHeadProps) {
  return (
    <View className="flex-row items-center gap-3">
      <View className="size-11 items-center justify-center rounded-full bg-brand-soft">
        <Icon name={icon} tone="brand" size={20} />
      </View>
      <View className="min-w-0 flex-1 gap-0.5">
        <Heading title={title}>{children}</Heading>
        <Text className="text-caption text-muted">{line}</Text>
      </View>
    </View>
  )
}

export const Warning = ({ children }: { children: ReactNode }) => (
  <View className="rounded-xl bg-warning-soft p-3">
    <Text className="text-warning">{children}</Text>
  </View>
)

/** Says what has to come first, and offers the way there. */
export const offerWay = (title: string, text: string, way: string, onPress: () => void) =>
  showActions(title, text, [
    { text: '稍后', style: 'cancel' },
    { text: way, onPress: () => onPress() },
  ])
