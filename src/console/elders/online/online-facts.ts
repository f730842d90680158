import { dotted, fmtAmount, onlineDuration, timeText } from '@/console/kit'
import type { CaregiverOnlineDetail, OnlineCaregiverRow } from './online-types'

const STATUS_TEXT: Record<string, string> = {
  active: '在职',
  pending: '待审核',
  pending_open: '待开通',
  awaits_area: '待选片区',
  pending_review: '复审中',
  rejected: '已驳回',
  paused: '已停用',
  draft: '草稿',
}

const CG_FACE_STATUS_TEXT: Record<string, string> = {
  passed: '已通过',
  pending: '待核验',
  failed: '未通过',
}

export const statusText = (code: string) => STATUS_TEXT[code] ?? code

const fact = (
  label: string,
  value?: string | number | null,
  tone?: 'muted' | 'success' | 'danger',
) => ({
  label,
  value: String(value ?? '') || '-',
  tone,
})

/** Who she is. The row stands in for what the detail has not brought. */
export function baseFacts(row: OnlineCaregiverRow, { base }: CaregiverOnlineDetail, now: number) {
  const { rating, id_verified, face_check_status: face } = base ?? {}
  return [
    fact('真实姓名', base?.name || row.name),
    fact('昵称', base?.nickname || row.nickname),
    fact('手机号', base?.phone_masked || row.phone_masked),
    fact('护理员等级', base?.current_level),
    fact('评分', rating == null ? null : `${Number(rating).toFixed(1)} / 5.0`),
    id_verified == null
      ? fact('实名认证')
      : fact('实名认证', id_verified ? '已实名' : '未实名', id_verified ? 'success' : 'danger'),
    fact('人脸核验', face && (CG_FACE_STATUS_TEXT[face] ?? face)),
    fact(
      '城市与归属',
      base
        ? dotted(base.city_name, base.area_name, base.org_name)
        : dotted(row.city, row.area_name),
    ),
    fact('注册时间', timeText(base?.created_at)),
    fact('注册 IP', base?.register_ip),
    fact('注册城市', base?.register_city),
    fact('最后登录', timeText(base?.last_login)),
    fact('登录 IP', base?.last_login_ip),
    fact('登录城市', base?.last_login_city),
    fact('设备', base?.device),
    fact('最近活跃', timeText(base?.last_seen_at || row.last_seen_at)),
    fact('在线时长', onlineDuration(base?.online_since || row.online_since, now), 'success'),
    fact(
      '账号状态',
      statusText(base?.status || row.status),
      base?.status === 'active' ? 'success' : 'muted',
    ),
  ]
}

export const orderFacts = (row: OnlineCaregiverRow, { orders }: CaregiverOnlineDetail) => [
  fact('累计订单', orders?.order_count ?? row.service_count ?? 0),
  fact('已完单', orders && (orders.done_count ?? 0)),
  fact('累计收入', orders?.total_income == null ? null : fmtAmount(orders.total_income)),
]
