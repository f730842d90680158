/*
 * Turns a list of typed blocks into native texts, lines, pictures and lists, one under another.
 * The colour is checked once for the whole list and handed to each piece, which picks its drawing
 * by `kind`. Block text ends up as the child of a Text, so markup in it shows as plain characters.
 */
import { View } from 'react-native'
import { SmartImage } from '@/core/ui/smart-image'
import { Text } from '@/core/ui/text'
import { palette } from '@/core/ui/theme'
import { listOf } from '../block-rules'
import { type RichBlock, safeColor } from './custom-ad'

type Props = { blocks?: RichBlock[]; textColor?: string }

/** Draws text that was composed at the console: typed pieces, so that nothing in it can run. */
export function RichTextRenderer({ blocks, textColor }: Props) {
  // The renderer can also stand without a card, so it checks the colour itself; a missing one
  // becomes the palette's.
  const color = safeColor(textColor, palette.adText)
  return (
    <View className="gap-1.5">
      {listOf(blocks).map((block, index) => (
        <Piece key={index} block={block} color={color} />
      ))}
    </View>
  )
}

function Piece({ block, color }: { block: RichBlock; color: string }) {
  const { kind, text, src = '', caption } = block
  const style = { color }
  switch (kind) {
    case 'h2':
      return (
        <Text className="text-lead font-bold" style={style}>
          {text}
        </Text>
      )
    case 'h3':
      return (
        <Text className="font-bold" style={style}>
          {text}
        </Text>
      )
    case 'hr':
      return <View className="my-1 h-px bg-black/8" />
    case 'image':
      // A picture whose upload has not ended still has its address on the writer's device.
      if (!/^https?:\/\//i.test(src)) return null
      return (
        <View className="gap-1">
          <SmartImage uri={src} label={caption} className="aspect-video w-full rounded-[10px]" />
          {caption ? <Text className="text-small text-muted">{caption}</Text> : null}
        </View>
      )
    // Both lists share one layout and differ in the mark: index 0 gives "1." in an "ol" and "·" in
    // a "ul".
    case 'ul':
    case 'ol':
      return (
        <View className="gap-[3px] pl-1">
          {listOf(block.items).map((item, index) => (
            <View key={index} className="flex-row gap-1.5">
              <Text className="text-caption" style={style}>
                {kind === 'ol' ? `${index + 1}.` : '·'}
              </Text>
              <Text className="flex-1 text-caption" style={style}>
                {item}
              </Text>
            </View>
          ))}
        </View>
      )
    // Paragraphs, quotes and kinds outside the type end here, so a kind that this code does not
    // know still shows its text.
    default:
      return (
        <Text
          className={`text-caption ${kind === 'quote' ? 'italic opacity-70' : ''}`}
          style={style}
        >
          {text}
        </Text>
      )
  }
}
