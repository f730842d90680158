import { createContext, type ReactNode, use, useLayoutEffect, useState } from 'react'
import { setGlobalFinanceCityParam } from '@/core/api/api'

type FinanceCity = { value: number | null; setValue: (cityId: number | null) => void }

const FinanceCityContext = createContext<FinanceCity>({ value: null, setValue: () => {} })

/**
 * The city whose figures the finance pages show; null for all. There it takes the place of the data
 * scope, of which nothing holds for money then.
 */
export const useFinanceCity = () => use(FinanceCityContext)

type Props = {
  /** Whether a page of headquarters' finance is in front. */
  isFinance: boolean
  /** An inspected city leaves no choice. */
  isLocked: boolean
  children: ReactNode
}

export function FinanceCityProvider({ isFinance, isLocked, children }: Props) {
  const [chosen, setValue] = useState<number | null>(null)
  const value = isLocked ? null : chosen
  const isInForce = isFinance && !isLocked
  useLayoutEffect(() => {
    setGlobalFinanceCityParam(isInForce ? value : undefined)
    return () => setGlobalFinanceCityParam(undefined)
  }, [isInForce, value])
  return <FinanceCityContext value={{ value, setValue }}>{children}</FinanceCityContext>
}
