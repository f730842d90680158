import { Fragment } from 'react'
import { View } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'

/** Numbered steps from left to right; what is done carries a check mark. */
export function LoginSteps({ steps }: { steps: { label: string; done: boolean }[] }) {
  return (
    <View className="flex-row px-2">
      {steps.map(({ label, done }, index) => (
        <Fragment key={label}>
          {index > 0 ? (
            <View className={`mt-[15px] h-0.5 flex-1 ${done ? 'bg-brand' : 'bg-edge'}`} />
          ) : null}
          <View
            accessible
            aria-label={`${label}，${done ? '已完成' : '未完成'}`}
            className="w-20 items-center gap-1.5"
          >
            <View
              className={`h-8 w-8 items-center justify-center rounded-full ${
                done ? 'bg-brand' : 'border border-edge bg-surface'
              }`}
            >
              {done ? (
                <Icon name="check" tone="surface" size={14} />
              ) : (
                <Text className="font-semibold text-muted">{index + 1}</Text>
              )}
            </View>
            <Text className={`text-caption ${done ? 'font-semibold text-brand' : 'text-muted'}`}>
              {label}
            </Text>
          </View>
        </Fragment>
      ))}
    </View>
  )
}
