import type { ReactNode } from 'react'
import { Press } from './press'

type Props = {
  /** What a screen reader says of the choice. */
  label: string
  isChosen: boolean
  onPress: () => void
  disabled?: boolean
  className?: string
  children: ReactNode
}

/** One of several choices, with room for more than a word. */
export const ChoiceBox = ({ isChosen, className = '', ...press }: Props) => (
  <Press
    role="radio"
    aria-checked={isChosen}
    className={`rounded-2xl border-[1.5px] ${
      isChosen ? 'border-brand bg-brand-soft' : 'border-surface bg-surface'
    } ${className}`}
    {...press}
  />
)
