import { useState } from 'react'
import { Labelled } from '@/console/kit'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { examPapers } from '../academy-requests'
import { Chooser, PickerModal } from '../pickers'
import { resourceList } from '../resources/resource-requests'

type Props = {
  value: number | null
  /** The title of what is chosen. */
  shown: string
  onChange: (chosen: { id: number; title: string }) => void
}

export function PaperField({ value, shown, onChange }: Props) {
  const [isOpen, setOpen] = useState(false)
  const query = useScreenQuery({ ...examPapers(), enabled: isOpen })
  return (
    <Labelled label="结业考">
      <Chooser
        label="结业考"
        value={shown}
        placeholder="关联结业考（可选）"
        onPress={() => setOpen(true)}
      />
      {isOpen && (
        <PickerModal
          title="选择结业考试卷"
          query={query}
          itemsOf={({ list }) => list}
          selectedId={value}
          onSelect={onChange}
          onClose={() => setOpen(false)}
        />
      )}
    </Labelled>
  )
}

const WORDS = {
  video: { label: '视频资源', title: '选择视频资源', placeholder: '选择视频资源 *' },
  article: { label: '图文资源', title: '选择图文资源', placeholder: '选择图文资源 *' },
}

export function ResourceField({
  type,
  value,
  shown,
  onChange,
}: Props & { type: keyof typeof WORDS }) {
  const [isOpen, setOpen] = useState(false)
  const query = useScreenQuery({ ...resourceList({ type }), enabled: isOpen })
  const { title, ...box } = WORDS[type]
  const lengthOf = (seconds: number | null) =>
    type === 'video' && seconds ? `时长 ${Math.round(seconds / 60)} 分钟` : undefined
  return (
    <Labelled label={box.label}>
      <Chooser {...box} value={shown} onPress={() => setOpen(true)} />
      {isOpen && (
        <PickerModal
          title={title}
          query={query}
          itemsOf={({ list = [] }) =>
            list.map((one) => ({ ...one, subtitle: lengthOf(one.duration) }))
          }
          selectedId={value}
          onSelect={onChange}
          onClose={() => setOpen(false)}
        />
      )}
    </Labelled>
  )
}
