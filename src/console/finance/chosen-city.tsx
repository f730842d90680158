import { useFinanceCity } from '@/console/shell'
import { FinanceCitySwitcher } from './finance-city-switcher'

/** A finance city that was chosen on another page narrows this one too, and so it is named. */
export function ChosenCity() {
  const { value, setValue } = useFinanceCity()
  return value === null ? null : <FinanceCitySwitcher value={value} onChange={setValue} />
}
