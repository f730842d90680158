import { Icon } from '@/core/ui/icon/icon'
import { Chevron } from '@/core/ui/row'
import { Text } from '@/core/ui/text'

type Props = { text: string; isLink: boolean }

/** What the bar of the homes shows of an announcement: two lines of a phone's width. */
export function AnnouncementLine({ text, isLink }: Props) {
  return (
    <>
      <Icon name="bullhorn" tone="warning" size={15} />
      <Text numberOfLines={2} className="flex-1 leading-5">
        {text}
      </Text>
      {isLink ? <Chevron /> : null}
    </>
  )
}
