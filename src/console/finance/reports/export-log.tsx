import { View } from 'react-native'
import { Button, Dialog, EmptyState, Line, useOpened } from '@/console/kit'
import { useAction } from '@/core/query/use-action'
import { readExportLog } from './report-requests'
import { logLines } from './report-texts'
import type { FinanceExportLog } from './report-types'

/** The log opens once it has been read. */
export function ExportLogButton() {
  const log = useOpened<FinanceExportLog[]>()
  const viewExports = useAction(readExportLog, {
    reload: false,
    failed: { title: '加载失败', text: '导出记录加载失败，请重试' },
    onDone: (entries) => log.open(entries),
  })
  return (
    <>
      <Button label="导出留痕" busy={viewExports.isBusy} onPress={() => viewExports.run()} />
      {log.item && (
        <Dialog title="导出留痕（最近 100 条）" textOnly onClose={log.close}>
          {log.item.length === 0 ? <EmptyState title="暂无导出记录" /> : null}
          {log.item.map((entry) => {
            const { title, facts } = logLines(entry)
            return (
              <View key={entry.id} className="gap-0.5">
                <Line strong>{title}</Line>
                <Line quiet>{facts}</Line>
              </View>
            )
          })}
        </Dialog>
      )}
    </>
  )
}
