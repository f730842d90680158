import { skipToPage } from '@/core/overlay/layer-focus'
import { Control } from './control'
import { Line } from './line'

/** The first stop of the keyboard in a console, seen only by who comes to it: past the whole menu. */
export function SkipLink() {
  return (
    <Control
      onPress={skipToPage}
      className="absolute -top-12 left-2 z-50 h-10 justify-center rounded-md border border-brand bg-surface px-4 focus:top-2"
    >
      <Line tone="brand">跳到内容</Line>
    </Control>
  )
}
