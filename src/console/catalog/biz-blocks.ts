import type { IconName } from '@/core/ui/icon/glyphs'
import type { Tone } from '@/core/ui/theme'

export type BizBlock = {
  key: number
  name: string
  desc: string
  /** The family app's category under which its items are filed. */
  categoryId: number
  icon: IconName
  tone: Tone
}

const TONES = 'brand cyan warning plum pink navy info navy orange'.split(' ') as Tone[]

const block = (key: number, title: string, desc: string, categoryId: number, icon: IconName) => ({
  key,
  name: `区块${key} · ${title}`,
  desc,
  categoryId,
  icon,
  tone: TONES[key - 1]!,
})

export const BIZ_BLOCKS: readonly BizBlock[] = [
  block(1, '居家生活照料', '基础生活照护、家务、代办、陪伴类上门服务', 1, 'house-chimney'),
  block(2, '专业医疗护理', '专科医疗护理、侵入性操作、医疗监测类服务', 2, 'staff-snake'),
  block(3, '康复理疗训练', '康复功能训练、评估类服务', 3, 'dumbbell'),
  block(4, '适老化&辅具', '适老化改造、辅具售卖租赁、智能托管类', 5, 'person-cane'),
  block(5, '文娱节日关怀', '上门文娱、节日定制、数字教学类服务', 6, 'gift'),
  block(6, '康养生态服务', '咨询、居间、对接类服务（仅预约工单）', 4, 'hand-holding-heart'),
  block(7, '文娱活动专项', '集体场次型活动、节日上门定制活动', 6, 'people-group'),
  block(8, '家政服务', '日常保洁、衣物清洗、居室整理类家政服务', 7, 'broom'),
  block(9, '上门烹饪', '上门做饭、营养配餐、节日家宴类服务', 8, 'kitchen-set'),
]

/** The choice that lists the items of all blocks. */
export const ALL_BLOCKS = 0
