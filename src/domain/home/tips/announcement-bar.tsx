import { keepPreviousData } from '@tanstack/react-query'
import { View } from 'react-native'
import type { AppRole } from '@/core/logins/saved-logins'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { openExternal } from '@/core/shell/open-external'
import { Press } from '@/core/ui/press'
import { useRotation } from '@/core/ui/use-rotation'
import { appPathOf } from '../home-links'
import { AnnouncementLine } from './announcement-line'
import { type Announcement, announcements } from './tip-requests'

const PERIOD = 3000

const WELCOME = {
  family: '欢迎使用晴禾乐居',
  caregiver: '欢迎使用晴禾乐居护理端',
} as const

type Props = { role: AppRole; cityId?: number | null }

/** The platform's news, one at a time. */
export function AnnouncementBar({ role, cityId }: Props) {
  const router = useSafeRouter()
  const { data: news = [] } = useScreenQuery({
    ...announcements(role, cityId),
    placeholderData: keepPreviousData,
    refetchInterval: PERIOD,
    refetchIntervalInBackground: true,
  })
  const shown = useRotation(news)
  const target = shown && targetOf(shown)
  const text = shown?.text ?? WELCOME[role]

  function open() {
    if (target?.webPage) void openExternal(target.webPage, { onFail: () => {} })
    else if (target?.path) router.push(target.path)
  }

  return (
    <View className="mx-4 mt-3 rounded-2xl bg-surface">
      <Press
        // The role stays without a target too: another role is another element, built anew at every
        // turn.
        role="link"
        label={text}
        disabled={!target}
        onPress={open}
        className="h-12 flex-row items-center gap-2.5 px-3"
      >
        <AnnouncementLine text={text} isLink={!!target} />
      </Press>
    </View>
  )
}

/** Where an announcement leads; nowhere for a web page that is none, or a path out of the app. */
function targetOf({ linkType, linkValue }: Announcement) {
  const address = String(linkValue ?? '')
  if (linkType === 'url') return /^https?:/i.test(address) ? { webPage: address } : undefined
  const path = appPathOf(address)
  return path && { path }
}
