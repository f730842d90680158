import { Fragment } from 'react'
import { View } from 'react-native'
import { Text } from './text'

/** Shows how far a form of several steps has come; `current` counts from 1. It is no control. */
export function StepBar({ steps, current }: { steps: readonly string[]; current: number }) {
  return (
    <View className="flex-row items-start px-2">
      {steps.map((name, at) => {
        const isReached = at < current
        const ground = isReached ? 'bg-brand' : 'bg-edge'
        return (
          <Fragment key={name}>
            {at > 0 ? <View className={`mt-3.5 h-0.5 flex-1 ${ground}`} /> : null}
            <View className="items-center gap-1 px-1">
              <View className={`h-7 w-7 items-center justify-center rounded-full ${ground}`}>
                <Text className={`font-bold ${isReached ? 'text-surface' : ''}`}>{at + 1}</Text>
              </View>
              <Text className={isReached ? 'font-semibold text-brand' : 'text-muted'}>{name}</Text>
            </View>
          </Fragment>
        )
      })}
    </View>
  )
}
