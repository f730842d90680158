import type { StatusEntry } from '@/core/status/status'
import type { Agreement, AgreementVersion } from './agreement-types'

export const CATEGORIES = [
  { key: 'agreement', label: '协议' },
  { key: 'contract', label: '合同' },
] as const

export const SCOPES = [
  { key: 'all', label: '全部' },
  { key: 'family', label: '家属端' },
  { key: 'caregiver', label: '护理端' },
] as const

const VERSION_STATUS = new Map([
  ['draft', '草稿'],
  ['pending_approval', '待审批'],
  ['approved', '已审批'],
  ['published', '已发布'],
  ['rejected', '已驳回'],
  ['archived', '已归档'],
  ['conflict', '争议'],
])

const CHANGE_TYPES = new Map([
  ['minor', '次版本'],
  ['major', '主版本'],
  ['rollback', '回滚'],
  ['initial', '初始'],
])

export const categoryOf = ({ category }: Agreement): StatusEntry =>
  category === 'contract' ? { text: '合同', tone: 'orange' } : { text: '协议', tone: 'neutral' }

export const statusOf = ({ status }: Agreement): StatusEntry =>
  status === 'active' ? { text: '生效中', tone: 'success' } : { text: '已停用', tone: 'muted' }

export const scopeText = ({ scope }: Agreement) =>
  SCOPES.find(({ key }) => key === scope)?.label ?? '全部'

export const versionStatusOf = ({ status }: AgreementVersion): StatusEntry => ({
  text: VERSION_STATUS.get(status) ?? status,
  tone: status === 'published' ? 'success' : 'warning',
})

export const changeText = ({ change_type }: AgreementVersion) =>
  CHANGE_TYPES.get(change_type) ?? change_type

/** Whether a version can be changed. One that was ever published stays as it is. */
export const isOpen = ({ status }: AgreementVersion) =>
  status !== 'published' && status !== 'archived'
