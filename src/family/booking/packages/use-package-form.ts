import { useState } from 'react'
import { nextDays, TIME_SLOTS } from '@/core/status/time-slots'
import type { ElderRecord } from '@/domain/elders/elder-record'
import type { ServiceAddress } from '@/domain/elders/service-address'
import type { Mode } from './package-plan'

const startForm = () => ({
  mode: 'single' as Mode,
  /** Until the family chooses, the first that there is. */
  elderId: undefined as number | undefined,
  addressId: undefined as number | undefined,
  firstDate: nextDays(7)[0]!.date,
  firstTime: TIME_SLOTS[0] as string,
  condition: '',
  /** The elder and the history that the condition was filled from. */
  conditionSource: '',
  agreedAgreement: false,
  agreedMedical: false,
})

export type PackageForm = ReturnType<typeof startForm>

/** What the family has chosen or typed, completed from its records. */
export function usePackageForm(
  elders: readonly ElderRecord[],
  addresses: readonly ServiceAddress[],
) {
  const [chosen, setForm] = useState(startForm)
  const change = (changes: Partial<PackageForm>) => setForm((last) => ({ ...last, ...changes }))

  const form: PackageForm = {
    ...chosen,
    elderId: chosen.elderId ?? elders[0]?.id,
    addressId: chosen.addressId ?? addresses.find(({ area_id }) => area_id)?.id,
  }
  // Filled anew for another elder or history, and left alone otherwise: the family edits it.
  const elder = elders.find(({ id }) => id === form.elderId)
  const conditionSource = elder ? JSON.stringify([elder.id, elder.medical_history]) : ''
  if (elder && conditionSource !== chosen.conditionSource) {
    change({ conditionSource, condition: elder.medical_history ?? '' })
  }
  return { form, change }
}
