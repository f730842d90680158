import { useEffect, useEffectEvent, useState } from 'react'
import { asId } from '@/core/router/params'
import { useSafeSearchParams } from '@/core/router/safe-router'
import type { AdminCaregiverRecord } from '../caregiver-record'
import { holderOfCert } from './workbench-requests'

const LINKS = { cert: asId, cg: asId }

type Targets = {
  /** Undefined until they are read: a link waits for them. */
  caregivers: AdminCaregiverRecord[] | undefined
  /** Both kinds of link lead to the onboarding tab. */
  onLink: () => void
  open: (caregiverId: number) => void
  mark: (caregiverId: number) => void
}

/**
 * Follows each link once: `cert` opens its holder's papers, `cg` marks her row. Gives the words for
 * a link that leads nowhere.
 */
export function useReviewLinks({ caregivers, onLink, open, mark }: Targets) {
  const { cert, cg } = useSafeSearchParams(LINKS)
  const [banner, setBanner] = useState<string>()

  const begin = useEffectEvent(() => {
    setBanner(undefined)
    onLink()
  })
  useEffect(() => {
    if (cert || cg) begin()
  }, [cert, cg])

  const onHolder = useEffectEvent((id?: number) =>
    id ? open(id) : setBanner(`未找到证书 ${cert}`),
  )
  useEffect(() => {
    if (!cert) return
    let isWanted = true
    holderOfCert(cert).then(
      (id) => isWanted && onHolder(id),
      () => isWanted && onHolder(),
    )
    return () => {
      isWanted = false
    }
  }, [cert])

  const find = useEffectEvent((wanted: number) =>
    caregivers?.some(({ id }) => id === wanted) ? mark(wanted) : setBanner(`未找到护工 ${wanted}`),
  )
  const isRead = caregivers !== undefined
  useEffect(() => {
    if (cg && isRead) find(cg)
  }, [cg, isRead])

  return banner
}
