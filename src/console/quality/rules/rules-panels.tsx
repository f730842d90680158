import { ConfigValueRow, Loaded, NumberRow, PanelShell, Section } from '@/console/kit'
import { useMayWrite } from '@/console/shell'
import { QC_RULE_MAKERS } from '@/console/shell/rights'
import { useForm } from '@/core/form/use-form'
import { safeRender } from '@/core/format/format'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { qcRules, saveQcRules } from '../quality-requests'

const QC_RULE_FIELDS = {
  recording_missing_min: '录音缺失判定（分钟）',
  gps_break_min: 'GPS 断点时长阈值（分钟）',
  service_overtime_ratio: '服务超时倍数阈值',
  service_short_ratio: '服务不足时比例阈值',
  fence_radius_m: '围栏半径（米）',
}

export function RulesPanel() {
  const editable = useMayWrite()(QC_RULE_MAKERS)
  const rules = useScreenQuery(qcRules)
  const form = useForm(rules.data ?? {})
  const save = useAction(saveQcRules, {
    failed: '保存失败',
    onDone: (_, sent) => form.markSaved(sent),
  })
  return (
    <PanelShell
      icon="sliders"
      title="告警阈值"
      form={form}
      editable={editable}
      saving={save.isBusy}
      saveWords={{ label: '保存规则', busyLabel: '保存中...' }}
      onSave={rules.data && (() => form.submit(save.run))}
    >
      <Loaded query={rules}>
        {() =>
          Object.entries(QC_RULE_FIELDS).map(([key, label]) => (
            <NumberRow
              key={key}
              label={label}
              placeholder="请输入数值"
              editable={editable && !save.isBusy}
              value={safeRender(form.values[key])}
              onChangeText={(text) => form.set({ [key]: text })}
            />
          ))
        }
      </Loaded>
    </PanelShell>
  )
}

export function QualityParamsPanel({ isHq }: { isHq: boolean }) {
  return (
    <Section icon="microphone" title="质控参数" note="修改后失焦自动保存，即时生效（仅总部可编辑）">
      <ConfigValueRow
        configKey="recording_min_duration_sec"
        label="录音缺失告警阈值"
        desc="服务录音时长低于该值触发录音缺失告警"
        unit="秒"
        isHq={isHq}
      />
    </Section>
  )
}
