import { createContext } from 'react'

/** The page colour of every `Screen` below that names none. A console frame provides its own. */
export const ScreenBackground = createContext<string | undefined>(undefined)
