import { useState } from 'react'
import { Button, Dialog, Input, Line } from '@/console/kit'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { useAction } from '@/core/query/use-action'
import { importPhones } from './phone-requests'
import { type ImportLine, parseImport } from './phone-rules'
import type { CityOption } from './phone-types'

type Props = { cities: CityOption[]; onImported: (cityIds: number[]) => void }

/** Imports cities' phones from a pasted text. Closing the dialog keeps it, and stops no import. */
export function PhoneImport({ cities, onImported }: Props) {
  const [isOpen, setOpen] = useState(false)
  const [text, setText] = useState('')
  const close = () => setOpen(false)
  const send = useAction((lines: ImportLine[]) => importPhones(cities, lines), {
    done: ({ count, failures }) => ({
      title: '导入结果',
      text: [`成功导入 ${count} 条`, ...failures].join('\n'),
      toast: failures.length === 0,
    }),
    onDone({ cityIds }) {
      close()
      setText('')
      onImported(cityIds)
    },
  })

  function doImport() {
    if (!text.trim()) return
    const parsed = parseImport(text)
    if ('malformed' in parsed) {
      const advice = '请按「城市名,号码,备注」格式，每行一条'
      void showAlert('格式错误', `无法解析这一行：\n${parsed.malformed}\n\n${advice}`)
    } else if (parsed.lines.length === 0) {
      void showAlert('无有效数据', '请按「城市名,号码,备注」格式填写')
    } else void send.run(parsed.lines)
  }

  return (
    <>
      <Button label="批量导入" onPress={() => setOpen(true)} />
      {isOpen && (
        <Dialog
          title="批量导入城市客服电话"
          size="medium"
          onClose={close}
          actions={[
            { label: '取消', onPress: close },
            {
              kind: 'primary',
              label: '开始导入',
              busyLabel: '导入中…',
              busy: send.isBusy,
              onPress: doImport,
            },
          ]}
        >
          <Line tone="muted">
            每行一条，格式「城市名,号码,备注」（建议用逗号分隔，中文逗号也支持）。城市名与下方城市匹配即可（如「重庆市」或「重庆」）。导入将覆盖该城市已有号码列表，重复导入前请核对。
          </Line>
          <Input
            multiline
            autoFocus
            numberOfLines={10}
            label="导入内容"
            placeholder={'重庆市,023-8888-0000,本地客服\n广州市,020-8888-0000,本地客服'}
            editable={!send.isBusy}
            value={text}
            onChangeText={setText}
          />
        </Dialog>
      )}
    </>
  )
}
