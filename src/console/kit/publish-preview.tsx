import { type ReactNode, useState } from 'react'
import { ScrollView, View } from 'react-native'
import { ScopedVariables } from 'uniwind'
import { Icon } from '@/core/ui/icon/icon'
import { SmartImage } from '@/core/ui/smart-image'
import { Text } from '@/core/ui/text'
import { colors, palette } from '@/core/ui/theme'
import { Button } from './button'
import { CheckField } from './choices'
import { Control } from './control'
import { Drawer } from './dialog'
import { Line } from './line'
import { Notice } from './notice'

/** A problem, and the part of the editor where it is mended. */
export type PublishBlocker<Key extends string = string> = { key: Key; label: string }

/**
 * The tick that a preview was looked at. It holds for the very `content` that was ticked: any
 * change takes it away for good.
 */
export function useConfirmation(content: unknown) {
  const [ticked, setTicked] = useState<string>()
  const now = JSON.stringify(content)
  if (ticked !== undefined && ticked !== now) setTicked(undefined)
  return {
    confirmed: ticked === now,
    onConfirm: (isOn: boolean) => setTicked(isOn ? now : undefined),
  }
}

const APP_COLORS = Object.fromEntries(
  Object.entries({ ...colors, heading: colors.ink }).map(([token, color]) => [
    `--color-${token}`,
    color,
  ]),
)

/** The app's colours, for a drawn phone: the app knows nothing of the console's theme. */
export const AppColors = ({ children }: { children: ReactNode }) => (
  <ScopedVariables variables={APP_COLORS}>{children}</ScopedVariables>
)

type PreviewProps = {
  title: string
  /** Stands beside the title. */
  beside?: ReactNode
  /** The time in the phone's status bar. */
  clock?: string
  /** A `PublishChecks`; none where there is only something to look at. */
  checks?: ReactNode
  onClose: () => void
  /** The page in the phone. It scrolls by itself. */
  children: ReactNode
}

/** Content as the app will show it, in a drawn phone. Open for as long as it is mounted. */
export function PublishPreview({ clock, checks, children, ...drawer }: PreviewProps) {
  return (
    <Drawer size="large" {...drawer}>
      <View className="flex-row flex-wrap items-start justify-center gap-6">
        <AppColors>
          <View
            className="h-195 w-97.5 max-w-full overflow-hidden rounded-4xl border-8 bg-surface"
            style={{ borderColor: palette.bezel }}
          >
            <View
              aria-hidden
              className="h-7 items-center justify-center"
              style={{ backgroundColor: palette.bezel }}
            >
              {clock ? (
                <Text className="absolute left-5 text-small text-white">{clock}</Text>
              ) : null}
              <View className="h-1.5 w-20 rounded-full bg-white/25" />
            </View>
            <ScrollView role="region" aria-label="手机端效果" tabIndex={0} nestedScrollEnabled>
              {children}
            </ScrollView>
          </View>
        </AppColors>
        <View className="min-w-72 flex-1 gap-4">
          <Notice tone="warning" icon="eye">
            后台预览 · 不会同步到 APP，发布后才展示
          </Notice>
          {checks}
          <Line quiet>以上为预览效果，实际以发布上线为准</Line>
        </View>
      </View>
    </Drawer>
  )
}

type ChecksProps<Key extends string> = {
  blockers: PublishBlocker<Key>[]
  /** Stands above the blockers. */
  blockedTitle: string
  /** Stands in the blockers' place when there are none. */
  passed?: string
  /** Bare texts wait until no blocker stands; one with a key shows at once, and can be pressed. */
  warnings: (string | PublishBlocker<Key>)[]
  onLocate: (key: Key) => void
  /** The words of the tick box. */
  confirmLabel: string
  confirmed: boolean
  onConfirm: (isOn: boolean) => void
  onPublish: () => void
  /** A save is under way. */
  busy?: boolean
}

/** What forbids publishing, what deserves a look, the tick and the button that publishes. */
export function PublishChecks<Key extends string>(props: ChecksProps<Key>) {
  const { blockers, passed, onLocate, confirmed } = props
  const isBlocked = blockers.length > 0
  const warnings = props.warnings.filter((one) => !isBlocked || typeof one !== 'string')
  return (
    <>
      {isBlocked ? (
        <View className="gap-1 rounded-md bg-danger-soft p-3">
          <Line strong tone="danger">
            {props.blockedTitle}
          </Line>
          {blockers.map(({ key, label }, at) => (
            <Problem key={at} tone="danger" label={label} onPress={() => onLocate(key)} />
          ))}
        </View>
      ) : (
        passed && <Notice tone="success">{passed}</Notice>
      )}
      {warnings.length > 0 ? (
        <View className="gap-1 rounded-md bg-warning-soft p-3">
          {warnings.map((one, at) =>
            typeof one === 'string' ? (
              <Line key={at} tone="warning">{`· ${one}`}</Line>
            ) : (
              <Problem
                key={at}
                tone="warning"
                label={one.label}
                onPress={() => onLocate(one.key)}
              />
            ),
          )}
        </View>
      ) : null}
      <CheckField
        label={props.confirmLabel}
        value={confirmed && !isBlocked}
        disabled={isBlocked}
        onChange={props.onConfirm}
      />
      <Button
        large
        kind="primary"
        icon="rocket"
        label="确认无误，直接上架"
        busy={props.busy}
        disabled={isBlocked || !confirmed}
        onPress={props.onPublish}
      />
    </>
  )
}

function Problem(props: { tone: 'danger' | 'warning'; label: string; onPress: () => void }) {
  const color = props.tone === 'danger' ? 'text-danger' : 'text-warning'
  return (
    <Control
      onPress={() => props.onPress()}
      className="-mx-1.5 flex-row items-center gap-2 rounded-md p-1.5 hover:bg-surface/60"
    >
      <Icon name="circle-exclamation" tone={props.tone} size={14} />
      <Text className={`flex-1 text-left text-caption ${color}`}>{props.label}</Text>
      <Text className={`text-caption font-medium ${color}`}>去修改 ›</Text>
    </Control>
  )
}

type ImageProps = {
  uri: string
  /** The classes of its size and corners. */
  className: string
  onFailed?: () => void
  /** Gets the picture's natural size, where that is known. */
  onSize?: (size: { width: number; height: number }) => void
}

/** A picture of a preview. One that cannot be had, even with a renewed address, says so. */
export function PreviewImage({ uri, className, onFailed, onSize }: ImageProps) {
  const [failedUri, setFailedUri] = useState<string>()
  return (
    <View className={`items-center justify-center overflow-hidden bg-muted-soft ${className}`}>
      {failedUri === uri ? (
        <View className="flex-row items-center gap-1.5 rounded-full bg-danger-soft px-2 py-1">
          <Icon name="triangle-exclamation" tone="danger" size={12} />
          <Text className="text-small text-danger">图片加载失败</Text>
        </View>
      ) : (
        <>
          <Icon name="spinner" tone="muted" size={16} />
          <SmartImage
            eager
            uri={uri}
            className="absolute inset-0"
            onSize={onSize && ((size) => size.width > 0 && size.height > 0 && onSize(size))}
            onLoadError={() => {
              setFailedUri(uri)
              onFailed?.()
            }}
          />
        </>
      )}
    </View>
  )
}
