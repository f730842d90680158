type Text = string | null | undefined

interface ParsedDevice {
  brand: string
  model: string
  osVersion: string
  environment: string
  raw?: string
}

const UNKNOWN = '未知'
export const UNKNOWN_DEVICE = '未知设备'

/** The apps and browsers by what they call themselves. The first that fits holds. */
const ENVIRONMENTS: [RegExp, string][] = [
  [/MicroMessenger|mini[Pp]rogram/, '微信小程序'],
  [/wv|Version\/.*Mobile|Mobile.*Version\//s, 'WebView'],
  [/Chrome\//, 'Chrome'],
  [/Safari\//, 'Safari'],
  [/Mobile/, '移动浏览器'],
]

const BRANDS: [RegExp, string][] = [
  [/\bXiaomi\b|MiPhone/i, 'Xiaomi'],
  [/\bHUAWEI\b/i, 'HUAWEI'],
  [/\bHONOR\b/i, 'HONOR'],
  [/\bOnePlus\b/i, 'OnePlus'],
  [/\bOPPO\b/i, 'OPPO'],
  [/\bvivo\b/i, 'vivo'],
  [/\bSamsung\b|SM-\w/i, 'Samsung'],
  [/\bGoogle\b|Pixel/i, 'Google'],
  [/\bMeizu\b/i, 'Meizu'],
  [/\bRealme\b/i, 'Realme'],
]

const MODELS = [
  /Android \d+(?:\.\d+)?;\s*([^;)\s]+)\s+Build\//,
  /Android \d+(?:\.\d+)?;\s*([^;)\s]+)\s*\)/,
]

/** Reads a browser's own name. What is not Apple's is read as Android, a computer too. */
function parseDevice(raw: Text): ParsedDevice {
  if (!raw)
    return { brand: UNKNOWN, model: UNKNOWN_DEVICE, osVersion: UNKNOWN, environment: UNKNOWN }
  const firstOf = (table: [RegExp, string][]) => table.find(([mark]) => mark.test(raw))?.[1]
  const environment = firstOf(ENVIRONMENTS) ?? '浏览器'
  const apple = ['iPad', 'iPod', 'iPhone'].find((model) => raw.includes(model))
  if (apple) {
    const version = /OS (\d+)[_.](\d+)/.exec(raw)
    const osVersion = version ? `iOS ${version[1]}.${version[2]}` : 'iOS'
    return { brand: 'Apple', model: apple, osVersion, environment, raw }
  }
  return {
    brand: firstOf(BRANDS) ?? 'Android',
    model: MODELS.map((form) => form.exec(raw)?.[1]).find(Boolean) ?? UNKNOWN_DEVICE,
    osVersion: /Android \d+(?:\.\d+)?/.exec(raw)?.[0] ?? 'Android',
    environment,
    raw,
  }
}

export function formatDevice(userAgent: Text) {
  const { brand, model, osVersion, environment, raw } = parseDevice(userAgent)
  if (!raw) return UNKNOWN_DEVICE
  if (model === UNKNOWN_DEVICE && brand === 'Android') return '未知设备（点击查看原始 UA）'
  return [brand, model, osVersion, environment]
    .filter((part) => part !== UNKNOWN && part !== UNKNOWN_DEVICE)
    .join(' · ')
}

const isIPv6 = (ip: Text) => !!ip && !ip.startsWith('::ffff:') && ip.includes(':')

export function shortenIp(ip: Text) {
  if (!ip) return '-'
  const address = ip.trim()
  const groups = address.split(':').filter(Boolean)
  if (!isIPv6(address) || groups.length <= 4) return address
  return `${groups[0]}:${groups[1]}:…:${groups.at(-1)}`
}
