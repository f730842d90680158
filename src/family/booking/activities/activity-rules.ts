import { centsToYuan, yuanToCents } from '@/core/format/format'
import { MOST_PARTICIPANTS } from '@/core/limits'
import type { CatalogItem } from '@/domain/catalog/catalog-item'
import { entryFor } from '@/domain/catalog/item-tables'
import type { ActivitySession } from './activity-requests'

const INTRODUCTIONS: Record<string, string> = {
  社区手工活动:
    '专业社工带队的手工课堂：编织、剪纸、花灯制作等，作品可带回家。材料包由组织方提供，零基础也能轻松参与。',
  社区书法歌唱活动:
    '书法练习与红歌合唱联谊，以文会友。笔墨纸砚与音响设备由组织方准备，现场有老师指导。',
  反诈科普讲座: '邀请公安反诈中心讲师讲解最新养老诈骗套路与防范技巧，现场答疑，守护老人钱袋子。',
  近郊集体出游:
    '大巴往返的近郊一日游，全程带队人员陪同，配备急救包，已含出行意外险。适合身体状况稳定的长者参加。',
}

export const activityIntroduction = (item?: Pick<CatalogItem, 'name' | 'other_names'>) =>
  (item && entryFor(INTRODUCTIONS, item)) ?? '社区文娱活动，名额有限，报满即止。'

export const sessionDuration = (minutes: number) =>
  minutes >= 240 ? `${Math.round(minutes / 60)}小时` : `${minutes}分钟`

export const feeOf = (price: number | undefined, participants: number) =>
  centsToYuan(yuanToCents(price) * participants)

export const isJoinable = ({ status, remaining_slots }: ActivitySession) =>
  status === 'open' && Number(remaining_slots) > 0

export function sessionBadge(session: ActivitySession): string {
  if (session.status === 'ongoing') return '进行中'
  return isJoinable(session) ? `剩 ${session.remaining_slots} 名额` : '已满员'
}

export const mostParticipants = ({ remaining_slots }: ActivitySession) =>
  Math.min(MOST_PARTICIPANTS, Number(remaining_slots) || 1)

/** How full a session is, from 0 to 1. */
export function fullness({ booked_slots, total_slots }: ActivitySession): number {
  const total = Number(total_slots)
  return total > 0 ? Math.min(1, Number(booked_slots) / total) : 0
}
