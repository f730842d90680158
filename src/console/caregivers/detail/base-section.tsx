import { View } from 'react-native'
import {
  Button,
  Dialog,
  FactRow,
  FormGroup,
  Inline,
  Line,
  Section,
  Thumbnails,
  useOpened,
  VideoPlayer,
} from '@/console/kit'
import { fmtDateTime } from '@/core/format/format'
import { Tag } from '@/core/ui/status-pill'
import { certBadge } from '../workbench/onboarding/review-rules'
import type { AdminCaregiverFull } from './detail-types'

const FACE_CHECKS = new Map([
  ['passed', { tone: 'success', children: '已通过' } as const],
  ['rejected', { tone: 'danger', children: '未通过' } as const],
])

export function BaseSection({ base = {}, certs = [], account = {} }: AdminCaregiverFull) {
  const isFranchise = base.org_type === 'franchise'
  const { faceGate, liveness_video_url: video } = base
  const playing = useOpened<string>()
  return (
    <Section title="基础与资质信息" icon="id-card">
      <FactRow label="护工ID">{base.id}</FactRow>
      <FactRow label="姓名">{base.name || '-'}</FactRow>
      <FactRow label="手机号">{base.phone_full || base.phone_masked || '-'}</FactRow>
      <FactRow label="身份证号">{base.id_card_masked || '-'}</FactRow>
      <FactRow label="所属城市">{base.city_name || '-'}</FactRow>
      <FactRow label="服务区域">{base.area_name || '-'}</FactRow>
      <FactRow label="所属机构">{base.org_name || base.enterprise_name || '自营'}</FactRow>
      <FactRow label="经营模式" tone={isFranchise ? 'warning' : 'success'}>
        {isFranchise ? '加盟' : '直营'}
      </FactRow>
      <FactRow label="服务品类">{[base.qualification_types].flat().join('、') || '-'}</FactRow>
      <FactRow label="注册时间">{fmtDateTime(base.created_at)}</FactRow>

      <FormGroup title="认证步骤状态">
        <FactRow label="实名认证" tone={base.id_verified ? 'success' : 'warning'}>
          {base.id_verified ? '已认证' : '待认证'}
        </FactRow>
        <FactRow
          label="人脸核验"
          {...(FACE_CHECKS.get(base.face_check_status ?? '') ?? {
            tone: 'warning',
            children: '待核验',
          })}
        />
      </FormGroup>

      <FormGroup title="认证材料">
        <View className="flex-row flex-wrap gap-2">
          <Material label="身份证人像面" uri={base.id_card_front_url} />
          <Material label="身份证国徽面" uri={base.id_card_back_url} />
          <Material label="人脸帧" uri={base.face_photo_url} />
        </View>
        <FactRow label="活体视频" tone="muted">
          {video ? (
            <Button label="查看视频" icon="circle-play" onPress={() => playing.open(video)} />
          ) : (
            '未上传'
          )}
        </FactRow>
      </FormGroup>

      <FormGroup title={`资质证书（${certs.length}）`}>
        {certs.map((cert) => {
          const { id, cert_type, cert_no, valid_until, expired, expiring } = cert
          return (
            <View key={id} className="gap-0.5">
              <Inline>
                <Line>{`${cert_type ?? ''}（${cert_no || '-'}）`}</Line>
                {cert.status && cert.status !== 'approved' ? <Tag {...certBadge(cert)} /> : null}
              </Inline>
              <Line quiet tone={expired ? 'danger' : expiring ? 'warning' : 'muted'}>
                有效期至 {fmtDateTime(valid_until)}
                {expired ? ' · 已过期' : expiring ? ' · 即将到期' : ''}
              </Line>
            </View>
          )
        })}
        {certs.length === 0 && <Line tone="muted">暂无证书</Line>}
      </FormGroup>

      <FormGroup title="接单权限">
        <FactRow label="全局接单开关" tone={account.dispatch_blocked ? 'danger' : 'success'}>
          {account.dispatch_blocked ? '已暂停' : '开启'}
        </FactRow>
        <FactRow label="接单/开始服务核身" tone={faceGate?.passed ? 'success' : 'danger'}>
          {faceGate?.passed
            ? `有效（${faceGate.validHours}小时内接单免重复核身）`
            : '未核身 / 已超时效'}
        </FactRow>
        <FactRow label="最近核身通过时间">{fmtDateTime(base.last_face_verified_at)}</FactRow>
        <FactRow label="账号登录状态">{account.is_online ? '在线' : '离线'}</FactRow>
        <FactRow label="提现权限" tone={account.withdraw_blocked ? 'danger' : 'success'}>
          {account.withdraw_blocked ? '已冻结' : '正常'}
        </FactRow>
      </FormGroup>
      {playing.item && (
        <Dialog title="活体视频" onClose={playing.close}>
          <VideoPlayer uri={playing.item} missing="视频无法播放" width={300} height={400} />
        </Dialog>
      )}
    </Section>
  )
}

const TILE = { width: 116, height: 76 }

function Material({ label, uri }: { label: string; uri?: string }) {
  return (
    <View className="items-center gap-1">
      {uri ? (
        <Thumbnails label={label} uris={[uri]} contentFit="contain" {...TILE} />
      ) : (
        <View className="items-center justify-center rounded-md bg-muted-soft" style={TILE}>
          <Line quiet>未上传</Line>
        </View>
      )}
      <Line quiet>{label}</Line>
    </View>
  )
}
