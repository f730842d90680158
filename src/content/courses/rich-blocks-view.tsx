import { View } from 'react-native'
import { SmartImage } from '@/core/ui/smart-image'
import { Text } from '@/core/ui/text'
import { introductionOf, type RichDisplayBlock, spansOf } from './rich-blocks'

const HEADINGS = ['text-title', 'text-lead', 'text-body']

const MARKS = {
  bold: 'font-bold',
  italic: 'italic text-muted',
  code: 'bg-muted-soft font-mono',
}

/** A course's introduction, from its blocks as they are stored. */
export function RichBlocksView({ rich, description }: { rich: unknown; description?: unknown }) {
  const blocks = introductionOf(rich, description)
  if (blocks.length === 0) return null
  return (
    <View className="gap-3">
      {blocks.map((block, at) => (
        <Block key={at} block={block} />
      ))}
    </View>
  )
}

function Block({ block }: { block: RichDisplayBlock }) {
  switch (block.type) {
    case 'heading':
      return block.text ? (
        <Text role="heading" className={`font-bold ${HEADINGS[block.level - 1]}`}>
          {block.text}
        </Text>
      ) : null
    case 'quote':
      return (
        <View className="border-l-[3px] border-brand pl-3">
          <Text className="text-caption text-muted">{block.text}</Text>
        </View>
      )
    case 'divider':
      return <View className="h-px bg-edge" />
    case 'image':
      return <SmartImage uri={block.url} label={block.alt} className="aspect-video rounded-xl" />
    case 'p':
      return (
        <Text>
          {spansOf(block.text).map(({ mark, text }, at) =>
            mark ? (
              <Text key={at} className={MARKS[mark]}>
                {text}
              </Text>
            ) : (
              text
            ),
          )}
        </Text>
      )
    default:
      return null
  }
}
