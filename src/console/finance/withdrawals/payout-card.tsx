import type { ReactNode } from 'react'
import { Button, ExportButton, Inline, Section } from '@/console/kit'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { useAction } from '@/core/query/use-action'
import { pickLocalFiles } from '@/device/upload/pick-local-files'
import { exportFailure } from '../export-failure'
import { ExportLogButton } from '../reports/export-log'
import { useBlockIfReadonly } from '../use-block-if-readonly'
import { backfillPayouts, PAYOUT_LIST } from './withdrawal-requests'
import { outcomeOf } from './withdrawal-rules'

/** The list goes to the bank, and comes back with the transfers' numbers. */
export function PayoutCard({ children }: { children: ReactNode }) {
  const blockIfReadonly = useBlockIfReadonly()
  const backfill = useAction(backfillPayouts, {
    done: (outcome) => outcomeOf('回填完成', '回填', outcome),
    failed: '回填失败',
  })

  async function pickFile() {
    if (blockIfReadonly()) return
    const files = await pickLocalFiles('*/*').catch(() => void showAlert('回填失败', '请重试'))
    if (files?.[0]) await backfill.run(files[0])
  }

  return (
    <Section
      title="资金闭环 · 线下打款"
      note="批量审核 → 导出打款清单 → 线下转账 → 回传凭证，账上即可闭环。打款始终由财务人工线下操作。"
    >
      <Inline>
        <ExportButton
          label="导出打款清单"
          path={PAYOUT_LIST}
          name="晴禾乐居_打款清单.xlsx"
          failed={exportFailure('当前无可导出的待打款申请，请重试')}
        />
        <Button
          label="批量凭证回填"
          busyLabel="回填中…"
          busy={backfill.isBusy}
          onPress={pickFile}
        />
        <ExportLogButton />
      </Inline>
      {children}
    </Section>
  )
}
