import { createContext } from 'react'
import { colors } from './theme'

/** The page colour of every `Screen` below that names none. A console frame provides its own. */
export const ScreenBackground = createContext<string>(colors.page)
