import { buildBranchNavGroups, HOSPITAL_GROUPS, NAV_GROUPS } from './menus'

/** The pages to which no menu entry leads, by their names under any console. */
const FURTHER: Record<string, string | undefined> = {
  'ai-chat-detail': '会话记录',
  'ai-config': 'AI 接入配置',
  agreements: '协议管理工作台',
  appearance: '外观设置',
  'call-settings': '语音通话配置',
  'caregivers/[id]': '护工用户详情',
  'comment-management': '全部评论',
  index: '后台首页',
  'location-settings': '位置服务配置',
  'ocr-settings': '识别服务配置',
  'order-detail': '订单全链路详情',
  'payment-accounts': '收款账户',
  'platform-rate': '平台抽佣率',
  quality: '医疗护理质控',
  'region-demo': '行政区划选择',
  'region-overview/[id]': '点位详情',
  'users/[id]': '家属用户详情',
}

const IN_MENUS = new Map(
  [...NAV_GROUPS, ...buildBranchNavGroups(), ...HOSPITAL_GROUPS].flatMap(({ items }) =>
    items.map(({ path, label }): [string, string] => [path.slice(1), label]),
  ),
)

/** The title of a console's page until the page names itself: `admin/orders` is "订单调度". */
export const consoleTitle = (route: string) =>
  IN_MENUS.get(route.replace(/\/index$/, '')) ??
  IN_MENUS.get(route.replace('branch/', 'admin/')) ??
  FURTHER[route.replace(/^\w+\//, '')]
