import { useEffect, useState } from 'react'
import { View } from 'react-native'
import { BASE } from '@/core/api/api'
import { safeArray } from '@/core/format/safe'
import type { AppRole } from '@/core/logins/saved-logins'
import { useSafeRouter } from '@/core/router/safe-router'
import { openExternal } from '@/core/shell/open-external'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Chevron } from '@/core/ui/row'
import { Text } from '@/core/ui/text'
import { useRotation } from '@/core/ui/use-rotation'
import { leavesApp } from '../home-links'

interface Announcement {
  text: string
  /** "url" for a web page; anything else is a path of the app. */
  linkType: string | null
  linkValue: string | null
}

const PERIOD = 3000

const WELCOME = {
  family: '欢迎使用晴禾乐居',
  caregiver: '欢迎使用晴禾乐居护理端',
} as const

type Props = { role: AppRole; cityId?: number | null }

/** The platform's news, one line at a time. */
export function AnnouncementBar({ role, cityId }: Props) {
  const router = useSafeRouter()
  const shown = useRotation(useAnnouncements(role, cityId))
  const target = shown && targetOf(shown)
  const text = shown?.text ?? WELCOME[role]

  function open(address: string) {
    if (shown?.linkType === 'url') void openExternal(address, { onFail: () => {} })
    else router.push(address)
  }

  return (
    <View className="mx-4 mt-3 rounded-2xl bg-surface">
      <Press
        // Also without a target: another role is another element, built anew at every turn.
        role="link"
        label={text}
        disabled={!target}
        onPress={() => target && open(target)}
        className="flex-row items-center gap-2.5 px-3"
      >
        <Icon name="bullhorn" tone="warning" size={15} />
        <Text numberOfLines={1} className="flex-1 text-caption">
          {text}
        </Text>
        {target ? <Chevron /> : null}
      </Press>
    </View>
  )
}

/** Nothing for a link that leads nowhere: a web page that is none, or a path out of the app. */
function targetOf({ linkType, linkValue }: Announcement) {
  const address = linkValue ?? ''
  const isGood = linkType === 'url' ? /^https?:/i.test(address) : !leavesApp(address)
  return isGood ? address : undefined
}

/** Read all the time that the bar exists; an unchanged list draws nothing anew. */
function useAnnouncements(role: AppRole, cityId: Props['cityId']) {
  const [json, setJson] = useState('[]')
  useEffect(() => {
    let isCurrent = true
    const city = cityId ? `&cityId=${encodeURIComponent(cityId)}` : ''
    const load = async () => {
      try {
        const answer = await fetch(`${BASE}/api/v1/announcements?role=${role}${city}`)
        const { announcements } = (await answer.json()) ?? {}
        if (isCurrent) setJson(JSON.stringify(safeArray(announcements)))
      } catch {
        // What is shown stays.
      }
    }
    void load()
    const timer = setInterval(load, PERIOD)
    return () => {
      isCurrent = false
      clearInterval(timer)
    }
  }, [role, cityId])
  return JSON.parse(json) as Announcement[]
}
