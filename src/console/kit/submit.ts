import { createContext, use } from 'react'

/** What Enter does in the one-line inputs below: a form's frame provides it. */
export const SubmitContext = createContext<(() => void) | undefined>(undefined)

export const useSubmit = () => use(SubmitContext)
