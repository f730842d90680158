import { View } from 'react-native'
import {
  type Action,
  Button,
  Chips,
  FormDialog,
  FormGroup,
  Inline,
  Input,
  Line,
  Loaded,
  Timeline,
} from '@/console/kit'
import { OrderLink } from '@/console/orders'
import { useMayWrite } from '@/console/shell'
import { QC_HANDLERS } from '@/console/shell/rights'
import { getApiNamespace } from '@/core/api/api'
import { freshAddress } from '@/core/api/sign-anew'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { useForm } from '@/core/form/use-form'
import { dedupeAddressText } from '@/core/format/address'
import { fmtDateTime } from '@/core/format/format'
import { safeArray, safeNumber } from '@/core/format/safe'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Tag } from '@/core/ui/status-pill'
import { useRecordings } from '@/device/sound/use-recordings'
import { InfoRow } from '../info-row'
import { type EvidenceSource, evidence, handleAlert } from '../quality-requests'
import type { AlertAction, QcAlertDetail } from '../quality-types'
import { alertTypeOf } from './alert-types'

export function AlertDetail({ source, onClose }: { source: EvidenceSource; onClose: () => void }) {
  const query = useScreenQuery(evidence(source))
  const mayHandle = useMayWrite()(QC_HANDLERS)
  const form = useForm({ note: '' })
  const handle = useAction(handleAlert, { failed: '操作失败', onDone: onClose })
  const id = query.data?.id
  const own = safeArray(query.data?.alerts).find((mark) => mark.id === id)
  const isHandedOver = safeArray(query.data?.steps).some(({ action }) => action === 'transfer')
  const canHandle = mayHandle && id != null && (own?.status ?? 'open') === 'open'
  const button = (action: AlertAction, label: string, kind?: Action['kind']) =>
    canHandle && {
      label,
      kind,
      busy: handle.input?.action === action,
      disabled: handle.isBusy,
      onPress: () => handle.run({ id, action, note: form.values.note }),
    }
  return (
    <FormDialog
      drawer
      title="质控详情"
      beside={own && <Tag {...alertTypeOf(own.type)} />}
      form={form}
      cancelLabel="关闭"
      actions={[
        button('misreport', '标记误报'),
        button('processed', '标记已处理', 'primary'),
        getApiNamespace() !== 'branch' && !isHandedOver && button('transfer', '转交城市'),
      ]}
      onClose={onClose}
    >
      <Loaded query={query}>{(data) => <Evidence data={data} />}</Loaded>
      {canHandle ? (
        <Input
          multiline
          label="处理备注"
          placeholder="添加处理备注"
          maxLength={200}
          {...form.text('note')}
        />
      ) : null}
    </FormDialog>
  )
}

const POINTS_SHOWN = 20

const STEP_WORDS: Record<AlertAction, string> = {
  misreport: '标记为误报',
  processed: '标记为已处理',
  transfer: '总部转交城市处理',
}

/** A coordinate without the digits that say nothing: a sixth one is a hand's breadth. */
const degrees = (value: number) => Number(safeNumber(value).toFixed(6))

const minutesText = (minutes?: number) => (minutes ? `${minutes} 分钟` : '-')

function Evidence({ data }: { data: QcAlertDetail }) {
  const points = safeArray(data.gps_points)
  const marks = safeArray(data.alerts)
  const steps = safeArray(data.steps)
  return (
    <>
      <View className="gap-2">
        <InfoRow label="订单号" value={data.order_no}>
          <OrderLink id={data.order_id} />
        </InfoRow>
        <InfoRow label="护理员" value={data.caregiver_name} />
        <InfoRow label="老人" value={data.elder_name} />
        <InfoRow label="服务地址" value={dedupeAddressText(data.address)} />
        <InfoRow label="预约时长" value={minutesText(data.scheduled_min)} />
        <InfoRow label="实际时长" value={minutesText(data.actual_min)} />
      </View>
      <FormGroup title="录音">
        {data.recording_url ? (
          <Player urls={[data.recording_url, ...safeArray(data.more_recordings)]} />
        ) : (
          <Line tone="muted">无录音文件</Line>
        )}
      </FormGroup>
      <FormGroup title={`GPS 轨迹（${points.length} 个点）`}>
        <View className="gap-1">
          {points.length === 0 ? <Line tone="muted">无轨迹</Line> : null}
          {points.slice(0, POINTS_SHOWN).map(({ recorded_at, lat, lng, is_break }, at) => (
            <Line key={at} quiet tone={is_break ? 'danger' : 'ink'}>
              {recorded_at ? fmtDateTime(recorded_at) : `点${at + 1}`}
              {`\u3000${degrees(lat)}, ${degrees(lng)}${is_break ? '（断点）' : ''}`}
            </Line>
          ))}
        </View>
      </FormGroup>
      <FormGroup title="异常标记">
        <View className="gap-1">
          {marks.length === 0 ? <Line tone="muted">无</Line> : null}
          {marks.map(({ id, type, status }) => (
            <Line key={id} tone={status === 'open' ? 'ink' : 'muted'}>
              {`[${alertTypeOf(type).text}] ${status === 'open' ? '未处理' : '已处理'}`}
            </Line>
          ))}
        </View>
      </FormGroup>
      {steps.length > 0 ? (
        <FormGroup title="处理记录">
          <Timeline
            entries={steps.map(({ action, by, at, note }) => ({
              id: at + action,
              title: STEP_WORDS[action],
              text: by,
              time: fmtDateTime(at),
              remark: note,
            }))}
          />
        </FormGroup>
      ) : null}
    </>
  )
}

const SPEEDS = [1, 1.5, 2].map((key) => ({ key, label: `${key}x` }))

function Player({ urls }: { urls: string[] }) {
  const { playing, toggleRecording, speed, changeSpeed, rewind } = useRecordings(() =>
    showAlert('播放失败', '录音文件加载失败'),
  )
  return (
    <View className="gap-3">
      {urls.map((url, at) => (
        <View key={at} className="gap-1">
          <Line quiet>录音地址：{url}</Line>
          <Inline>
            <Button
              label={`${at === playing ? '暂停' : '播放'}${at > 0 ? `第 ${at + 1} 段` : ''}`}
              icon={at === playing ? 'pause' : 'play'}
              onPress={() => toggleRecording(at, () => freshAddress(url))}
            />
          </Inline>
        </View>
      ))}
      <Inline>
        <Chips label="倍速" choices={SPEEDS} value={speed} onChange={changeSpeed} />
        <Button label="-10s" disabled={playing === null} onPress={() => rewind(10_000)} />
      </Inline>
    </View>
  )
}
