import { Alert } from '@/core/dialogs/dialog-bus'
import type { AppRole } from '@/core/logins/saved-logins'
import { openExternal } from '@/core/shell/open-external'
import { getMapKey } from './map-keys'
import { openMapApp } from './open-map-app'

const WEB_HOST = process.env.EXPO_PUBLIC_MAP_URI_HOST || 'apis.map.qq.com'

type Options = {
  name?: string | null
  lat?: number | null
  lng?: number | null
  role?: AppRole
  /** Lets the map look for the name when there are no coordinates. */
  allowTextSearch?: boolean
  noCoordMessage?: string
  /** Called when the web page cannot be opened either. */
  onFail?: () => void
  /** Accepted, not shown: nothing is asked before the map opens. */
  confirmText?: string
}

/** Shows the way in the map's app, or on its web page where the app is missing. Never fails. */
export async function navigateToTencentMap(options: Options): Promise<void> {
  const { name, lat, lng, role = 'family', allowTextSearch = false, onFail } = options
  const point = coordinates(lat, lng)
  if (!point && !allowTextSearch) {
    Alert.alert('提示', options.noCoordMessage || '坐标缺失，无法发起导航')
    return
  }
  const referer = `&referer=${getMapKey(role)}`
  try {
    const to = `&to=${encodeURIComponent(name || '目的地')}${point ? `&tocoord=${point}` : ''}`
    const from = `&from=${encodeURIComponent('我的位置')}`
    const app = `qqmap://map/routeplan?type=drive${from}${to}&policy=1${referer}`
    if (await openMapApp(app)) return
    await openExternal(`https://${WEB_HOST}/uri/v1/routeplan?type=drive${to}${referer}`, { onFail })
  } catch {
    Alert.alert('导航失败', '未能调起腾讯地图，请确认手机已安装')
  }
}

/**
 * The coordinates as the map takes them. 0, 0 lies in the sea and stands for a place that nobody
 * has located.
 */
function coordinates(lat?: number | null, lng?: number | null): string | null {
  if (!Number.isFinite(lat) || !Number.isFinite(lng) || (lat === 0 && lng === 0)) return null
  return `${plain(lat as number)},${plain(lng as number)}`
}

/** Writes degrees, never with an exponent, as texts of small numbers have. */
const plain = (degrees: number) => degrees.toFixed(8).replace(/\.?0+$/, '')
