import { palette } from '@/core/ui/theme'
import { isValidColor, longForm } from './color-math'
import type { ColorWellProps } from './color-well'

export function ColorWell({ label, value, onChange }: ColorWellProps) {
  return (
    <input
      type="color"
      aria-label={label}
      value={isValidColor(value) ? longForm(value) : palette.black}
      onChange={(event) => onChange(event.target.value)}
      className="h-8 w-9 cursor-pointer rounded-md border border-edge border-solid bg-surface px-0.5"
    />
  )
}
