import { useState } from 'react'
import { queryClient } from '@/core/query/query-client'
import { useAction } from '@/core/query/use-action'
import type { HomeBlocksConfig } from '@/domain/home/blocks/home-block'
import { compositionOf } from './composition'
import { homeBlocks, restoreGlobal, saveHomeBlocks } from './home-requests'
import { savedTipText } from './hot-items'

type Tip = { text: string; tone: 'success' | 'warning' }

/** The stored composition until it is edited; from then on no read replaces it. */
export function useComposition(stored: HomeBlocksConfig | undefined) {
  const [draft, setDraft] = useState<HomeBlocksConfig>()
  const [tip, setTip] = useState<Tip>()

  const save = useAction(
    (sent: HomeBlocksConfig) => {
      setTip(undefined)
      return saveHomeBlocks(sent)
    },
    {
      failed: '保存失败',
      onDone({ saved, sync }, sent) {
        queryClient.setQueryData(homeBlocks.queryKey, saved)
        // What was edited while the save ran is still to be saved.
        setDraft((now) => (now === sent ? undefined : now))
        const isWhole = sync !== 'unread' && sync.failed === 0
        setTip({ text: savedTipText(sync), tone: isWhole ? 'success' : 'warning' })
      },
    },
  )

  const restore = useAction(
    () => {
      setTip(undefined)
      return restoreGlobal()
    },
    {
      failed: '恢复失败',
      onDone(answer) {
        // The city's old blocks must not stay in the editor, to be saved once more.
        if ('blocks' in answer) queryClient.setQueryData(homeBlocks.queryKey, compositionOf(answer))
        else void queryClient.resetQueries({ queryKey: homeBlocks.queryKey, exact: true })
        setDraft(undefined)
        setTip({ text: '已恢复全局默认，前端即时生效', tone: 'success' })
      },
    },
  )

  return {
    blocks: draft ?? stored,
    edit: setDraft,
    tip,
    save,
    restore,
  }
}
