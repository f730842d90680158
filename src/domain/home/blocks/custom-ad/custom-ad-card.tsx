/*
 * Draws a composed ad as one pressable surface, either as a full banner or as a low strip. Colours
 * and alignment arrive as free strings, so they are first narrowed to values that can be drawn,
 * and both layouts and their tags work from that one result. The mini branch returns early; what
 * follows it is the banner, which adds the rich text and the button mark. Only the outer Press
 * reacts to a tap, so the button mark is a picture of a button and not a second target.
 */
import { View } from 'react-native'
import { Press } from '@/core/ui/press'
import { SmartImage } from '@/core/ui/smart-image'
import { Text } from '@/core/ui/text'
import { palette } from '@/core/ui/theme'
import { listOf } from '../block-rules'
import { type CustomAd, safeColor } from './custom-ad'
import { RichTextRenderer } from './rich-text'

type Props = {
  data: CustomAd
  /** How large the ad is: "mini" is 108 high and shows badge and titles only. */
  layout?: 'banner' | 'mini'
  /** Called at a tap: the page decides where the ad leads. */
  onPress?: () => void
}

/**
 * The keys double as the accepted values of `textAlign`; the values put a box on the same side as
 * the text.
 */
const PLACES = { left: 'flex-start', center: 'center', right: 'flex-end' } as const
type Align = keyof typeof PLACES

/**
 * Own keys only: an inherited name such as "toString" would pass an `in` check and give a function
 * as the alignment. Here it becomes "left", as do "justify", an empty string and a missing value.
 */
const alignOf = (value?: string): Align =>
  value && Object.hasOwn(PLACES, value) ? (value as Align) : 'left'

/** An ad that was composed at the console. */
export function CustomAdCard({ data, layout = 'banner', onPress }: Props) {
  const { mainTitle, subtitle, coverUrl, badgeText, buttonText } = data
  const look = {
    align: alignOf(data.textAlign),
    color: safeColor(data.textColor, palette.adText),
    accent: safeColor(data.badgeColor, palette.adAccent),
  }
  const backgroundColor = safeColor(data.bgColor, palette.white)
  // Both layouts place this same element. An empty text gives null, as an empty tag would still
  // paint its padding in the accent colour.
  const badge = badgeText ? (
    <Tag text={badgeText} look={look} radius={4} className="px-1.5 text-small" />
  ) : null

  if (layout === 'mini') {
    // Over a cover the text lies on a darkened picture, so it turns white whatever `textColor`
    // says. Without a cover the ad's own colour holds.
    const color = coverUrl ? palette.white : look.color
    const line = { color, textAlign: look.align }
    // Later siblings draw over earlier ones, so picture, dark layer and text have to keep this
    // order.
    return (
      <Press onPress={onPress}>
        <View className="h-27 w-full justify-end overflow-hidden p-2" style={{ backgroundColor }}>
          {coverUrl ? (
            <>
              <SmartImage uri={coverUrl} className="absolute inset-0" />
              <View className="absolute inset-0 bg-ink/35" />
            </>
          ) : null}
          {badge}
          <Text numberOfLines={1} className="text-caption font-bold" style={line}>
            {mainTitle}
          </Text>
          {subtitle ? (
            <Text
              numberOfLines={1}
              className={`text-small ${coverUrl ? 'opacity-90' : 'opacity-85'}`}
              style={line}
            >
              {subtitle}
            </Text>
          ) : null}
        </View>
      </Press>
    )
  }

  // The banner sets its text below the cover and not on it, so the ad's own colour holds with or
  // without a picture.
  const line = { color: look.color, textAlign: look.align }
  return (
    <Press onPress={onPress}>
      <View className="w-full overflow-hidden rounded-[14px]" style={{ backgroundColor }}>
        {coverUrl ? (
          <SmartImage uri={coverUrl} className="w-full" style={{ aspectRatio: 75 / 26 }} />
        ) : null}
        <View className="gap-1.5 p-3">
          {badge}
          {mainTitle ? (
            <Text numberOfLines={2} className="text-lead font-extrabold" style={line}>
              {mainTitle}
            </Text>
          ) : null}
          {subtitle ? (
            <Text numberOfLines={2} className="text-caption opacity-75" style={line}>
              {subtitle}
            </Text>
          ) : null}
          {listOf(data.richBlocks).length > 0 && (
            <RichTextRenderer blocks={data.richBlocks} textColor={look.color} />
          )}
          {buttonText ? (
            <Tag text={buttonText} look={look} radius={999} className="px-4 py-1.5 text-caption" />
          ) : null}
        </View>
      </View>
    </Press>
  )
}

type TagProps = {
  text: string
  look: { align: Align; accent: string }
  radius: number
  className: string
}

/** A mark in white on the accent colour, as wide as its text. */
function Tag({ text, look, radius, className }: TagProps) {
  // The outer View spans the row and its `alignItems` keeps the coloured box from stretching;
  // without it the box would fill the whole column.
  return (
    <View style={{ alignItems: PLACES[look.align] }}>
      <View
        className="overflow-hidden"
        style={{ backgroundColor: look.accent, borderRadius: radius }}
      >
        <Text className={`font-bold text-white ${className}`}>{text}</Text>
      </View>
    </View>
  )
}
