import { Platform } from 'react-native'
import { useAction } from '@/core/query/use-action'
import { downloadBackendFile } from '@/core/shell/download-backend-file'

/** Saves the file that the backend builds of a row. */
export function useDownload<Row>(fileOf: (row: Row) => { path: string; name: string }) {
  return useAction(
    (row: Row) => {
      const { path, name } = fileOf(row)
      return downloadBackendFile(path, name)
    },
    {
      reload: false,
      perInput: true,
      done:
        Platform.OS === 'web'
          ? undefined
          : { title: '提示', text: '请在电脑端下载文件', toast: false },
      failed: { title: '下载失败', text: '请重试' },
    },
  )
}
