import { useQueryClient } from '@tanstack/react-query'
import type { AppRole } from '@/core/logins/saved-logins'
import { QueryView } from '@/core/query/query-view'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import type { IconName } from '@/core/ui/icon/glyphs'
import { SettingsRow, SettingsSection } from '@/core/ui/settings-rows'
import { Skeleton } from '@/core/ui/state-views'
import { type PushSettings, pushSettings, savePushSettings } from '../account-requests'
import { useSignedIn } from '../use-signed-in'

const SYSTEM_NOTICES = {
  family: '接收订单、工单、活动与账户等平台系统通知',
  caregiver: '接收订单、工单、培训与账户等平台系统通知',
}

const OF_A_GUEST = { systemPush: true, announcementPush: true }

export function PushSection({ of: role }: { of: AppRole }) {
  const isSignedIn = useSignedIn(role)
  const saved = useScreenQuery({ ...pushSettings(role), enabled: isSignedIn })
  return (
    <SettingsSection
      title="消息与通知"
      footer="关闭后仍可在消息中心查看历史消息，仅不再接收新的推送提醒"
    >
      <QueryView
        inline
        query={isSignedIn ? saved : { ...saved, data: OF_A_GUEST }}
        loading={<Skeleton className="m-4 h-28" />}
      >
        {(settings) => (
          <>
            <PushRow
              first
              of={role}
              settings={settings}
              name="systemPush"
              icon="message"
              label="系统消息推送"
              desc={SYSTEM_NOTICES[role]}
            />
            <PushRow
              of={role}
              settings={settings}
              name="announcementPush"
              icon="bullhorn"
              label="公告推送"
              desc="接收平台活动、政策与重要公告提醒"
            />
          </>
        )}
      </QueryView>
    </SettingsSection>
  )
}

type RowProps = {
  of: AppRole
  settings: PushSettings
  name: keyof PushSettings
  icon: IconName
  label: string
  desc: string
  first?: boolean
}

/** The switch moves at once, and back if that was not saved: it needs no other word. */
function PushRow({ of: role, settings, name, ...row }: RowProps) {
  const client = useQueryClient()
  const save = useAction(
    async (isOn: boolean) => {
      await savePushSettings(role, { [name]: isOn })
      client.setQueryData(pushSettings(role).queryKey, (old) => ({ ...old, [name]: isOn }))
    },
    { failed() {} },
  )
  return (
    <SettingsRow
      {...row}
      switchValue={save.input ?? settings[name] === true}
      onSwitchChange={(isOn) => void save.run(isOn)}
    />
  )
}
