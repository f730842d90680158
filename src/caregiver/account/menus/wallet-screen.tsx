import { ScrollView } from 'react-native'
import { useSafeRouter } from '@/core/router/safe-router'
import { SettingsRow, SettingsSection } from '@/core/ui/settings-rows'
import { MembersOnly } from '@/session/account-menu'
import { PageHeader } from '@/session/page-header'
import { CaregiverScreen } from '../../work/shell/caregiver-screen'
import { useTopOnReselect } from '../use-top-on-reselect'

const ROWS = [
  ['wallet', '我的钱包', '可提现余额、提现记录', '/caregiver/payout'],
  ['chart-line', '收入明细', '今日 / 本周 / 本月与每单提成', '/earnings'],
  ['money-bill-transfer', '收入通道', '收款账户与提现通道管理', '/caregiver/payout'],
] as const

/** The tab "收入". */
export function CgWalletScreen() {
  const router = useSafeRouter()
  const page = useTopOnReselect()
  return (
    <MembersOnly
      of="caregiver"
      title="我的钱包"
      guest={{
        icon: 'wallet',
        title: '登录后查看我的钱包',
        desc: '登录后可查看余额、收入明细与提现通道',
      }}
    >
      <CaregiverScreen>
        <PageHeader isTab title="我的钱包" />
        <ScrollView ref={page} contentContainerClassName="px-4 pt-2 pb-8">
          <SettingsSection>
            {ROWS.map(([icon, label, desc, path]) => (
              <SettingsRow
                key={label}
                icon={icon}
                label={label}
                desc={desc}
                onPress={() => router.push(path)}
              />
            ))}
          </SettingsSection>
        </ScrollView>
      </CaregiverScreen>
    </MembersOnly>
  )
}
