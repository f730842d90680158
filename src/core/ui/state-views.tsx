import type { ReactNode } from 'react'
import { View } from 'react-native'
import { Button } from './button'
import { Card } from './card'
import type { IconName } from './icon/glyphs'
import { Icon } from './icon/icon'
import { Spinner } from './spinner'
import { Text } from './text'

type EmptyProps = {
  text: string
  /** A second, quieter line: what could be done about it. */
  hint?: string
  icon?: IconName
  /** Usually a button that leads on. */
  children?: ReactNode
}

export function EmptyView({ text, hint, icon = 'inbox', children }: EmptyProps) {
  return (
    <View className="items-center gap-4 px-6 py-12">
      <View className="h-20 w-20 items-center justify-center rounded-full bg-line">
        <Icon name={icon} tone="brand" size={30} />
      </View>
      <View className="gap-1">
        <Text className="text-center text-lead font-semibold">{text}</Text>
        {hint ? <Text className="text-center text-muted">{hint}</Text> : null}
      </View>
      {children}
    </View>
  )
}

type ErrorProps = { text: string; retryLabel?: string; onRetry: () => void }

export function ErrorView({ text, retryLabel = '点击重试', onRetry }: ErrorProps) {
  return (
    <View role="alert" className="items-center gap-4 px-6 py-12">
      <View className="h-20 w-20 items-center justify-center rounded-full bg-warning-soft">
        <Icon name="circle-exclamation" tone="warning" size={32} />
      </View>
      <Text className="text-center text-lead">{text}</Text>
      <View className="w-40">
        <Button label={retryLabel} onPress={onRetry} />
      </View>
    </View>
  )
}

/** Says what has failed in one section of a page, or in one field of a form. */
export function ErrorLine({ text, retryLabel = '点击重试', onRetry }: ErrorProps) {
  return (
    <View role="alert" className="flex-row items-center gap-2 rounded-xl bg-warning-soft px-3 py-1">
      <Icon name="circle-exclamation" tone="warning" />
      <Text className="flex-1 py-1">{text}</Text>
      <Button small kind="plain" label={retryLabel} onPress={onRetry} />
    </View>
  )
}

export function LoadingView({ text = '加载中...' }: { text?: string }) {
  return (
    <View role="status" aria-label={text} className="items-center gap-3 px-6 py-16">
      <Spinner size={28} />
      <Text className="text-muted">{text}</Text>
    </View>
  )
}

/** Stands where content will be, in its size, so that nothing moves when the answer comes. */
export function Skeleton({ className = 'h-4 w-full' }: { className?: string }) {
  return <View className={`rounded-lg bg-line ${className}`} />
}

/** Stands in for a list that is on its way, in its usual shape. */
export function SkeletonCards({ count = 3 }: { count?: number }) {
  return (
    <View role="status" aria-label="加载中..." className="gap-3">
      {Array.from({ length: count }, (_, index) => (
        <Card key={index}>
          <View className="flex-row items-center gap-3">
            <Skeleton className="h-12 w-12" />
            <View className="flex-1 gap-2">
              <Skeleton className="h-4 w-3/5" />
              <Skeleton className="h-3.5 w-2/5" />
            </View>
          </View>
        </Card>
      ))}
    </View>
  )
}
