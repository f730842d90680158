import { View } from 'react-native'
import type { DayEntry } from '@/core/status/time-slots'
import { ChoiceBox } from '@/core/ui/choice-box'
import { Strip } from '@/core/ui/strip'
import { Text } from '@/core/ui/text'

type Props = {
  days: readonly DayEntry[]
  slots: readonly string[]
  /** The chosen day, "YYYY-MM-DD"; `time` is "HH:mm". */
  date: string
  time: string
  /** Whether a time of the chosen day cannot be had. */
  isDisabled?: (slot: string) => boolean
  onDate: (date: string) => void
  onTime: (slot: string) => void
}

/** Asks for the day and the hour of a visit. */
export function TimeChoice({ days, slots, date, time, isDisabled, onDate, onTime }: Props) {
  return (
    <>
      <Strip className="-mx-4" contentContainerClassName="gap-2 px-4">
        {days.map((day) => {
          const isChosen = day.date === date
          return (
            <ChoiceBox
              key={day.date}
              label={`${day.label}，${day.weekday}`}
              isChosen={isChosen}
              onPress={() => onDate(day.date)}
              className="min-w-16 items-center px-2.5 py-2"
            >
              <Text className="text-caption text-muted">{day.weekday}</Text>
              <Text className={`font-semibold ${isChosen ? 'text-brand' : ''}`}>{day.label}</Text>
            </ChoiceBox>
          )
        })}
      </Strip>
      <View role="radiogroup" aria-label="上门时间" className="-m-1 flex-row flex-wrap">
        {slots.map((slot) => {
          const isChosen = slot === time
          const isGone = isDisabled?.(slot) ?? false
          return (
            <View key={slot} className="w-1/4 p-1">
              <ChoiceBox
                label={slot}
                isChosen={isChosen}
                disabled={isGone}
                onPress={() => onTime(slot)}
                className={`items-center justify-center ${isGone && !isChosen ? 'opacity-45' : ''}`}
              >
                <Text className={isChosen ? 'font-semibold text-brand' : ''}>{slot}</Text>
              </ChoiceBox>
            </View>
          )
        })}
      </View>
    </>
  )
}
