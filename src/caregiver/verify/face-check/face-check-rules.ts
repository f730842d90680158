import type { CaregiverMe } from '../../work/caregiver-me'

const WAITING = ['pending', 'pending_open', 'pending_review']

/** Why a caregiver cannot take the check yet, if so: the first reason wins. */
export function blockText(me: CaregiverMe) {
  if (!me.id_verified) return '请先完成实名认证后，再进行人脸核身'
  if (me.face_check_status === 'rejected') {
    return '人脸核验曾被驳回，请先到认证与资质页重新上传资料'
  }
  // A visit that she accepted before her papers went back into review waits for this check.
  const isOwed = me.faceGate?.passed === false
  if (!isOwed && WAITING.includes(me.status ?? '')) return '认证正在审核中，暂时无法重复提交核身'
  if (!me.id_card_front_key || !me.name || !me.id_card_no) {
    return '缺少实名资料，请先到认证与资质页完善身份证信息'
  }
  return undefined
}

export function formatBytes(bytes = 0) {
  if (!(bytes > 0)) return '未知'
  const kib = bytes / 1024
  return kib >= 1024 ? `${(kib / 1024).toFixed(1)} MB` : `${Math.max(1, Math.round(kib))} KB`
}

export const formatElapsed = (ms: number) => (ms >= 0 ? `${(ms / 1000).toFixed(1)}s` : '未知')
