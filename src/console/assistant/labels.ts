import { inChina } from '@/core/format/china-time'
import { momentOf } from '@/core/format/format'
import { entryIn } from '@/core/format/safe'

const AI_SCENE_LABELS = {
  service: '家政服务',
  mall: '商城',
  order: '订单',
  support: '客服',
  general: '通用',
  chat: '闲聊',
}

const AI_PROVIDER_LABELS = { doubao: '豆包', qwen: '通义千问', glm: '智谱', minimax: 'MiniMax' }

export const SIDE_LABELS = { family: '家属端', caregiver: '护理端' }

export const sceneLabel = (scene?: string) => entryIn(AI_SCENE_LABELS, scene) ?? (scene || '通用')

export const providerLabel = (key?: string) => entryIn(AI_PROVIDER_LABELS, key) ?? (key || '托管')

/** "MM-DD HH:mm"; on the day that is given as `today`, the time alone. */
export function formatTime(value?: string | null, today?: string) {
  const time = inChina(momentOf(value ?? ''))
  if (!time.isValid()) return (value ?? '').slice(0, 16)
  return time.format(time.format('YYYY-MM-DD') === today ? 'HH:mm' : 'MM-DD HH:mm')
}
