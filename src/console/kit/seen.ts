import { useIsFocused } from 'expo-router'
import { createContext, use } from 'react'

/** False while the page around is only reading, unseen, until the rights to it are there. */
export const AdmittedContext = createContext(true)

/** Whether the user sees the page around. What it draws or names outside of itself asks for that. */
export function useIsSeen() {
  const isAdmitted = use(AdmittedContext)
  return useIsFocused() && isAdmitted
}
