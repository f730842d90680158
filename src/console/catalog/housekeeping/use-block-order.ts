import { useRef, useState } from 'react'
import type { PointerEvent, View } from 'react-native'
import { moved } from '@/console/kit'
import { useAction } from '@/core/query/use-action'
import { reorderBlocks } from './housekeeping-requests'
import { type BlockDrag, moveBlockDrag } from './zone-view'

const yOf = ({ nativeEvent }: PointerEvent) => nativeEvent.pageY ?? nativeEvent.clientY ?? 0

/** The order in which the blocks' rows stand, and the drag that changes it. */
export function useBlockOrder(loaded: string[]) {
  const list = useRef<View>(null)
  const [drag, setDrag] = useState<BlockDrag>()
  // A dropped order stands until the backend's has come, so that no row jumps back meanwhile.
  const [dropped, setDropped] = useState<{ order: string[]; over: string }>()
  if (dropped && dropped.over !== loaded.join()) setDropped(undefined)
  const order = dropped?.order ?? loaded

  const save = useAction(reorderBlocks, {
    done: '区块排序已保存',
    failed: { title: '保存失败', otherwise: '请稍后重试' },
  })
  async function drop(next: string[]) {
    if (save.isBusy || next.join() === order.join()) return
    setDropped({ order: next, over: loaded.join() })
    if (!(await save.run(next))) setDropped(undefined)
  }

  return {
    order: drag?.order ?? order,
    draggedKey: drag?.key,
    isBusy: save.isBusy,
    list,
    /** The properties of the view around the rows. */
    listProps: {
      onPointerMove: (event: PointerEvent) => drag && setDrag(moveBlockDrag(drag, yOf(event))),
      onPointerUp(event: PointerEvent) {
        if (!drag) return
        setDrag(undefined)
        void drop(moveBlockDrag(drag, yOf(event)).order)
      },
      onPointerCancel: () => setDrag(undefined),
    },
    handleProps: (key: string) => ({
      onPointerDown(event: PointerEvent) {
        if (save.isBusy || event.nativeEvent.button) return
        // The list captures the pointer: a row would lose it when it changes places.
        const element = list.current as Partial<Pick<Element, 'setPointerCapture'>> | null
        element?.setPointerCapture?.(event.nativeEvent.pointerId)
        setDrag({ key, startY: yOf(event), order })
      },
      onKeyDown(event: { key: string; preventDefault: () => void }) {
        const step = { ArrowUp: -1, ArrowDown: 1 }[event.key]
        const at = order.indexOf(key)
        if (!step || !order[at + step]) return
        event.preventDefault()
        void drop(moved(order, at, at + step))
      },
    }),
  }
}
