import { skipToken, useQuery, useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { apiErrorText } from '@/core/api/api'
import { useAction } from '@/core/query/use-action'
import { IN_EVERY_SCOPE } from '@/core/query/use-cache-per-login'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { safeToast } from '@/core/toast/toast'
import { previewReset, RESET_KEY, resetTestData } from './reset-requests'
import type { ResetPreview, ResetResult } from './reset-types'

const RESULT_KEY = [...RESET_KEY, 'result']

async function readPreview(): Promise<ResetPreview> {
  try {
    return await previewReset()
  } catch (error) {
    safeToast('error', apiErrorText(error))
    throw error
  }
}

/**
 * A reset's result takes the place of the preview until the next one is asked for: whoever looks at
 * the emptied pages finds it again.
 */
export function useReset() {
  const client = useQueryClient()
  const [isTicked, setTicked] = useState(false)
  const preview = useScreenQuery({ queryKey: [...RESET_KEY, 'preview'], queryFn: readPreview })
  const { data: result } = useQuery<ResetResult | null>({
    queryKey: RESULT_KEY,
    queryFn: skipToken,
    gcTime: Infinity,
    meta: IN_EVERY_SCOPE,
  })
  const reset = useAction(() => resetTestData(), {
    confirm: {
      title: '确认重置测试数据？',
      text: '将在同一事务内清空测试业务数据并重新生成种子数据，不可撤销。资金/结算/票据类仅置作废（行数不变），后台账号与组织/目录/配置保留。确认执行？',
      yes: '确认重置',
      danger: true,
    },
    reload: false,
    done: ({ preservedSuperAdmin }) => ({
      title: '重置完成',
      text: `后台超管保留 ${preservedSuperAdmin} 个账号，测试数据已重新生成。`,
    }),
    onDone(result) {
      setTicked(false)
      client.setQueryData(RESULT_KEY, result)
    },
  })

  async function previewAgain() {
    const { isSuccess } = await preview.refetch()
    if (isSuccess) client.setQueryData(RESULT_KEY, null)
  }

  function handleExecute() {
    if (isTicked) void reset.run()
    else safeToast('error', '请先勾选「我已了解清空范围」')
  }
  return {
    preview: { ...preview, refetch: previewAgain },
    result,
    isTicked,
    setTicked,
    isBusy: reset.isBusy,
    handleExecute,
  }
}
