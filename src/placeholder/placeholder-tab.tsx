import { CaregiverScreen } from '@/caregiver/work/shell/caregiver-screen'
import { ComingSoon } from './coming-soon'

/** Stands on the tabs of the caregiver app that are not built yet. */
export function PlaceholderTab() {
  return (
    <CaregiverScreen>
      <ComingSoon />
    </CaregiverScreen>
  )
}
