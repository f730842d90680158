import { type Query, withQuery } from '@/core/api/request'
import { type Failed, type Message, useAction } from '@/core/query/use-action'
import { downloadBackendFile } from '@/core/shell/download-backend-file'
import { type Action, Button } from './button'

type Export = {
  /** Path and query come from the feature's requests module. */
  path: string
  query?: Query
  /** The saved file's name, with its ending. */
  name: string
  label?: string
  done?: Message
  failed?: Failed<void>
  disabled?: boolean
  /** Leaves the header's data scope out, as the screen does when it reads. */
  skipRegionParam?: boolean
}

/** Saves a file that the backend builds, as an action of a page or a dialog. */
export function useExport(file: Export): Action {
  const { path, query, name, label = '导出', done, failed, disabled, skipRegionParam } = file
  const address = withQuery(path, query)
  const save = useAction(() => downloadBackendFile(address, name, { skipRegionParam }), {
    reload: false,
    done,
    failed: failed ?? { title: '导出失败', text: '请稍后重试' },
  })
  const onPress = () => void save.run()
  return { label, icon: 'download', busyLabel: '导出中…', busy: save.isBusy, disabled, onPress }
}

/** `useExport` as a button. */
export function ExportButton(props: Export) {
  return <Button {...useExport(props)} />
}
