import { Dialog, Facts, Figures, Inline, Line, Section } from '@/console/kit'
import { fmtDateTime } from '@/core/format/format'
import { StatusPill, Tag } from '@/core/ui/status-pill'
import { fmtCents, rateText, ratioText, serviceTime, statusOf } from './clearing-texts'
import type { Clearing } from './clearing-types'

export function ClearingDialog({ sheet, onClose }: { sheet: Clearing; onClose: () => void }) {
  return (
    <Dialog
      title="分账明细"
      size="medium"
      beside={<StatusPill status={statusOf(sheet)} />}
      onClose={onClose}
    >
      <Inline>
        <Line strong>{sheet.clearing_no}</Line>
        <Line tone="muted">{`订单 ${sheet.order_no || `#${sheet.order_id ?? sheet.id}`}`}</Line>
      </Inline>
      <Figures
        figures={[{ label: '订单总额', value: fmtCents(sheet.total_cents), tone: 'price' }]}
      />
      <Facts
        facts={[
          { label: '服务时间', value: serviceTime(sheet) },
          { label: '城市', value: sheet.city_name || '—' },
          { label: '护理员', value: sheet.caregiver_name || '—' },
          { label: '结算时间', value: fmtDateTime(sheet.created_at) },
        ]}
      />
      <Section title="三方分账">
        <Figures
          figures={[
            { label: '总部', value: fmtCents(sheet.hq_cents) },
            { label: '加盟商', value: fmtCents(sheet.franchisee_cents) },
            { label: '护理员', value: fmtCents(sheet.caregiver_cents) },
          ]}
        />
        <Inline>
          <Tag tone="neutral" text={`出行补贴（出差费）${fmtCents(sheet.travel_cents)}`} />
          <Tag tone="neutral" text={`抽佣比例 ${rateText(sheet)}`} />
          <Tag tone="neutral" text={`分润 ${ratioText(sheet.profit_ratio)}`} />
        </Inline>
      </Section>
      {sheet.remark ? <Facts facts={[{ label: '备注', value: sheet.remark, wide: true }]} /> : null}
    </Dialog>
  )
}
