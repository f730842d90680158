import { View } from 'react-native'
import { Button, Inline, Input, Line, useExport } from '@/console/kit'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { monthlyExports } from './report-requests'
import { isMonth } from './report-texts'

/** The frame keeps the month, so that it outlives the tab. */
type Props = { month: string; onMonth: (month: string) => void }

export function MonthlyExports({ month, onMonth }: Props) {
  const { reconciliation, reports } = monthlyExports(month)
  return (
    <View className="flex-row flex-wrap gap-x-8 gap-y-3 border-t border-line pt-3">
      <View className="gap-1">
        <Line quiet>月度对账单</Line>
        <Inline>
          <View className="w-28">
            <Input label="导出月份" placeholder="YYYY-MM" value={month} onChangeText={onMonth} />
          </View>
          <MonthButton file={reconciliation} month={month} hint="请选择要导出的账单月份" />
        </Inline>
      </View>
      <View className="shrink gap-1">
        <Line quiet>平台报表导出（月份同上）</Line>
        <Inline>
          {reports.map((file) => (
            <MonthButton key={file.label} file={file} month={month} hint="请选择要导出的月份" />
          ))}
        </Inline>
      </View>
    </View>
  )
}

type ButtonProps = { file: Parameters<typeof useExport>[0]; month: string; hint: string }

function MonthButton({ file, month, hint }: ButtonProps) {
  const exporting = useExport(file)
  const refuse = () => void showAlert('提示', hint)
  return <Button {...exporting} onPress={isMonth(month) ? exporting.onPress : refuse} />
}
