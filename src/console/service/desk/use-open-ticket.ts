import { useEffect, useEffectEvent, useState } from 'react'
import { failureText } from '@/core/api/api'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { queryClient } from '@/core/query/query-client'
import { asId } from '@/core/router/params'
import { useSafeSearchParams } from '@/core/router/safe-router'
import { useNewest } from '@/core/use-newest'
import { deskThread, readThread } from './desk-requests'

const PARAMS = { ticket: asId }

/**
 * Holds which thread is shown. Another takes its place only once it is read, and only the last one
 * asked for.
 */
export function useOpenTicket() {
  const { ticket: linked } = useSafeSearchParams(PARAMS)
  const [id, setId] = useState<number>()
  const [opening, setOpening] = useState<number>()
  const newest = useNewest()

  function open(wanted: number) {
    const isNewest = newest.begin()
    const { queryKey } = deskThread(wanted)
    setOpening(wanted === id ? undefined : wanted)
    if (wanted === id) return void queryClient.invalidateQueries({ queryKey })
    readThread(wanted).then(
      (thread) => {
        if (!isNewest()) return
        queryClient.setQueryData(queryKey, thread)
        setId(wanted)
        setOpening(undefined)
      },
      (error) => {
        if (!isNewest()) return
        setOpening(undefined)
        void showAlert('加载失败', failureText(error, '请重试'))
      },
    )
  }

  const follow = useEffectEvent(open)
  useEffect(() => {
    if (linked) follow(linked)
  }, [linked])

  const close = (closed: number) => setId((shown) => (shown === closed ? undefined : shown))
  return { id, opening, open, close }
}
