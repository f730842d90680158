import type { ReactNode } from 'react'
import { View } from 'react-native'
import { type Action, Buttons, type Maybe } from './button'
import { CARD } from './section'

type Props = {
  /** Stands above the table, side by side: an icon, a title, tags, counts. */
  head?: ReactNode
  /** The buttons at the end of the head. */
  actions?: Maybe<Action>[]
  children: ReactNode
}

/** A card that a `PlainTable` fills from edge to edge: one group of a list that is read whole. */
export function TableCard({ head, actions = [], children }: Props) {
  return (
    <View className={CARD}>
      {head ? (
        <View className="min-h-12 flex-row items-center gap-2 py-2 pr-2 pl-4">
          <View className="flex-1 flex-row flex-wrap items-center gap-x-3 gap-y-1">{head}</View>
          <Buttons kind="text" actions={actions} />
        </View>
      ) : null}
      {children}
    </View>
  )
}
