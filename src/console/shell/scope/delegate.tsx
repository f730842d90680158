import { createContext, type ReactNode, use } from 'react'

export type DelegateState = {
  /** Whether headquarters has entered a city's back office, in either mode. */
  isDelegate: boolean
  isInspect: boolean
  isReadonly: boolean
  editable: boolean
  delegateCityId: number | null
  delegateCityName: string | null
}

const DelegateContext = createContext<DelegateState>({
  isDelegate: false,
  isInspect: false,
  isReadonly: false,
  editable: true,
  delegateCityId: null,
  delegateCityName: null,
})

export const useDelegate = () => use(DelegateContext)

export function DelegateProvider(props: { value: DelegateState; children: ReactNode }) {
  return <DelegateContext value={props.value}>{props.children}</DelegateContext>
}
