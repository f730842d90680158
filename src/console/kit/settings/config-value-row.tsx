import { useRef, useState } from 'react'
import { getDialogState } from '@/core/dialogs/dialog-bus'
import { inDialog } from '@/core/form/use-form'
import { safeRender } from '@/core/format/format'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { isPositive, parseNumber } from '../numbers'
import { FailureNotice } from '../states'
import { configStore, saveConfig, savedTexts } from './config-requests'
import { NumberRow } from './panel'

type Props = { label: string; desc: string; configKey: string; unit: string; isHq: boolean }

/** One number of the configuration store. It saves itself on Enter, and when it is left. */
export const ConfigValueRow = (props: Props) => <Row key={props.configKey} {...props} />

function Row({ label, desc, configKey, unit, isHq }: Props) {
  const store = useScreenQuery(configStore)
  const stored = safeRender(store.data?.configs[configKey])
  const [typed, setTyped] = useState<string>()
  const save = useAction(saveConfig, {
    ...savedTexts(`${label}已更新`),
    onDone: () => setTyped(undefined),
  })
  const editable = isHq && store.data !== undefined && !save.isBusy
  const text = typed ?? stored
  // The dialog that follows Enter takes the focus and gives it back: neither is a new edit.
  const isJudged = useRef(false)

  async function finish() {
    if (!editable) return
    isJudged.current = true
    const value = parseNumber(text)
    if (!isPositive(text)) inDialog(`${label}需为大于 0 的数字`)
    else if (value === parseNumber(stored)) setTyped(undefined)
    // What could not be saved still stands there: leaving it again is another try.
    else isJudged.current = await save.run({ key: configKey, value })
  }

  return (
    <>
      <NumberRow
        strong
        label={label}
        sub={desc}
        suffix={unit}
        editable={editable}
        value={text}
        onChangeText={(next) => {
          isJudged.current = false
          setTyped(next)
        }}
        onSubmitEditing={finish}
        onBlur={() => isJudged.current || getDialogState() || finish()}
      />
      <FailureNotice query={store} />
    </>
  )
}
