import { View } from 'react-native'
import { Control, FactRow, Line, Section, timeText } from '@/console/kit'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { safeToast } from '@/core/toast/toast'
import { copyToClipboard } from '@/device/clipboard'
import { formatAccuracy } from '@/device/location/accuracy-text'
import type { AuthLocationRecord, Whereabouts } from '../user-types'
import { formatDevice, shortenIp, UNKNOWN_DEVICE } from './device-texts'
import {
  formatLatLng,
  formatLocationFull,
  formatLocSource,
  type LocationKind,
  locationRelation,
  NOT_COLLECTED,
} from './location-texts'

/** Where somebody registered, and where she last logged in. */
export function LocationPanels({ user }: { user: Whereabouts }) {
  return (
    <>
      <LocationPanel
        title="注册定位"
        kind="register"
        loc={user.register_location}
        ip={user.register_ip}
        accountCity={user.city}
      />
      <LocationPanel
        title="登录定位"
        kind="login"
        loc={user.last_login_location}
        ip={user.last_login_ip}
        device={user.device}
        accountCity={user.city}
      />
    </>
  )
}

type Props = {
  title: string
  kind: LocationKind
  loc?: AuthLocationRecord | null
  ip?: string | null
  device?: string | null
  accountCity?: string | null
}

function LocationPanel({ title, kind, loc, ip, device, accountCity }: Props) {
  return (
    <Section title={title} icon="location-dot">
      <View className="gap-2">
        <FactRow label="地点">{formatLocationFull(loc)}</FactRow>
        <FactRow label="IP">
          {ip ? (
            <Pressed value={shortenIp(ip)} hint="点击复制完整" onPress={() => void copy(ip)} />
          ) : (
            NOT_COLLECTED
          )}
        </FactRow>
        {kind === 'login' && (
          <FactRow label="设备">
            {device ? (
              <Pressed
                value={formatDevice(device)}
                hint="点击查看原始 UA"
                onPress={() => void showAlert('原始设备 UA', device)}
              />
            ) : (
              UNKNOWN_DEVICE
            )}
          </FactRow>
        )}
        <FactRow label="定位来源">{formatLocSource(loc)}</FactRow>
        <FactRow label="定位时间">{timeText(loc?.occurred_at, NOT_COLLECTED)}</FactRow>
        <FactRow label="定位精度">{formatAccuracy(loc)}</FactRow>
        <FactRow label="经纬度">{formatLatLng(loc)}</FactRow>
        <FactRow label="行政区代码">{loc?.adcode || NOT_COLLECTED}</FactRow>
        <FactRow label="与账号归属">{locationRelation(accountCity, loc?.city, kind)}</FactRow>
      </View>
    </Section>
  )
}

async function copy(ip: string) {
  if (await copyToClipboard(ip)) safeToast('success', '已复制', ip)
  else void showAlert('复制失败', '请手动复制')
}

function Pressed({ value, hint, onPress }: { value: string; hint: string; onPress: () => void }) {
  return (
    <Control
      label={`${value} ${hint}`}
      onPress={onPress}
      className="-mr-2 shrink items-end rounded-md px-2 hover:bg-ink/5"
    >
      <Line tone="brand">{value}</Line>
      <Line quiet>{hint}</Line>
    </Control>
  )
}
