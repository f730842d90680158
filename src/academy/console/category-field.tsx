import { useState } from 'react'
import type { QuestionCategory } from './academy-types'
import { CategoryPicker, Chooser } from './pickers'

type Props = {
  label: string
  placeholder: string
  /** The picker's title. */
  title: string
  value: number | null
  /** What the box reads once a leaf is chosen. */
  shown: string | undefined
  onChange: (leaf: QuestionCategory) => void
}

/** A `Chooser` that opens a `CategoryPicker`. */
export function CategoryField({ title, value, shown, onChange, ...box }: Props) {
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      <Chooser {...box} value={value ? shown : null} onPress={() => setOpen(true)} />
      {isOpen && (
        <CategoryPicker
          title={title}
          selectedId={value}
          onSelect={onChange}
          onClose={() => setOpen(false)}
        />
      )}
    </>
  )
}
