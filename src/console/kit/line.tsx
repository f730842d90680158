import { Fragment, type ReactNode } from 'react'
import { Text as InheritingText, View } from 'react-native'
import { Text } from '@/core/ui/text'

const TONES = {
  ink: 'text-ink',
  muted: 'text-muted',
  brand: 'text-brand',
  success: 'text-success',
  warning: 'text-warning',
  danger: 'text-danger',
  price: 'text-price',
  violet: 'text-violet',
} as const

type Props = {
  /** A second line: smaller, and grey unless it has a tone. */
  quiet?: boolean
  strong?: boolean
  tone?: keyof typeof TONES
  /** Cuts the text off after so many lines. */
  lines?: number
  children: ReactNode
}

/** The consoles' text: 14 px, figures of one width, and to be selected and copied. It wraps. */
export function Line({ quiet, strong, tone = quiet ? 'muted' : 'ink', lines, children }: Props) {
  return (
    <Text
      selectable
      numberOfLines={lines}
      className={`max-w-full shrink tabular-nums ${quiet ? 'text-small' : 'text-caption'} ${TONES[tone]} ${
        strong ? 'font-semibold' : ''
      }`}
    >
      {children}
    </Text>
  )
}

/**
 * The parts of a `Line` as "a ｜ b ｜ c", which goes on to the next line between them. A line neither
 * ends nor begins with "｜": in browsers each stands in the 20 px before its part, which are cut off
 * at the start of the lines. A part that is longer than its cell, such as an address, wraps in it.
 */
export function Composed({ parts }: { parts: string[] }) {
  return (
    <InheritingText className="web:-ml-5 web:inline-block web:[clip-path:inset(0_0_0_20px)]">
      {parts.map((part, at) => (
        <Fragment key={at}>
          {at > 0 ? ' ' : null}
          <InheritingText className="web:inline-block web:pl-5">
            {at > 0 ? (
              <InheritingText className="web:-ml-5 web:inline-block web:w-5">
                {'｜ '}
              </InheritingText>
            ) : null}
            <InheritingText className="web:[word-break:normal]">{part}</InheritingText>
          </InheritingText>
        </Fragment>
      ))}
    </InheritingText>
  )
}

/** Texts, tags and buttons side by side, on more lines if need be. `apart` uses the whole width. */
export function Inline({ apart, children }: { apart?: boolean; children: ReactNode }) {
  const flow = apart ? 'justify-between gap-4' : 'flex-wrap gap-x-2 gap-y-0.5'
  return <View className={`max-w-full flex-row items-center ${flow}`}>{children}</View>
}
