import { createContext, type ReactNode, use, useLayoutEffect, useState } from 'react'
import { setGlobalFinanceCityParam } from '@/core/api/api'

type FinanceCity = { value: number | null; setValue: (cityId: number | null) => void }

const FinanceCityContext = createContext<FinanceCity>({ value: null, setValue: () => {} })

/** The city whose figures the finance screens show; null for all. */
export const useFinanceCity = () => use(FinanceCityContext)

export function FinanceCityProvider({ children }: { children: ReactNode }) {
  const [value, setValue] = useState<number | null>(null)
  useLayoutEffect(() => {
    setGlobalFinanceCityParam(value)
    return () => setGlobalFinanceCityParam(null)
  }, [value])
  return <FinanceCityContext value={{ value, setValue }}>{children}</FinanceCityContext>
}
