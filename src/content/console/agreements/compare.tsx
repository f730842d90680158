import { useState } from 'react'
import { View } from 'react-native'
import { Button, Dialog, Inline, Line } from '@/console/kit'
import { versionLabel } from '@/core/format/format'
import { Text } from '@/core/ui/text'
import type { AgreementVersion } from './agreement-types'
import { diffLines } from './diff-lines'

/** Picks two versions and shows what differs between them. */
export function CompareRow({ versions }: { versions: AgreementVersion[] }) {
  const [beforeId, setBeforeId] = useState<number>()
  const [afterId, setAfterId] = useState<number>()
  const [isShown, setShown] = useState(false)
  const before = versions.find(({ id }) => id === beforeId)
  const after = versions.find(({ id }) => id === afterId)
  const runCompare = () => setShown(true)
  return (
    <Inline>
      <Line tone="muted">对比</Line>
      <VersionPicker label="旧版" value={beforeId} versions={versions} onChange={setBeforeId} />
      <VersionPicker label="新版" value={afterId} versions={versions} onChange={setAfterId} />
      <Button label="开始对比" kind="primary" disabled={!before || !after} onPress={runCompare} />
      {isShown && before && after && (
        <CompareDialog before={before} after={after} onClose={() => setShown(false)} />
      )}
    </Inline>
  )
}

type PickerProps = {
  label: string
  value: number | undefined
  versions: AgreementVersion[]
  onChange: (id: number | undefined) => void
}

/** Picks a version. Each press takes the next one of the list. */
function VersionPicker({ label, value, versions, onChange }: PickerProps) {
  const at = versions.findIndex(({ id }) => id === value)
  const chosen = value === undefined ? '-' : `v${versions[at]?.version_no ?? '-'}`
  const next = versions[(at + 1) % versions.length]
  return <Button label={`${label} ${chosen}`} onPress={() => onChange(next?.id)} />
}

const LOOKS = {
  eq: { sign: '', row: '', text: '' },
  add: { sign: '+ ', row: 'bg-danger-soft', text: 'text-danger' },
  del: { sign: '- ', row: 'bg-muted-soft', text: 'text-muted line-through' },
}

type CompareProps = { before: AgreementVersion; after: AgreementVersion; onClose: () => void }

function CompareDialog({ before, after, onClose }: CompareProps) {
  return (
    <Dialog title="版本对比" size="large" onClose={onClose}>
      <Line>
        {versionLabel(before.version_no)} → {versionLabel(after.version_no)}（
        <Line tone="danger">红=新增</Line> / <Line tone="muted">灰=删除</Line>）
      </Line>
      {/* The keyboard needs a place in it from which to scroll. */}
      <View role="group" aria-label="对比结果" tabIndex={0}>
        {diffLines(before.content, after.content).map(({ type, text }, at) => (
          <View key={at} className={`border-b border-line px-2 py-1.5 ${LOOKS[type].row}`}>
            <Text selectable className={`text-caption ${LOOKS[type].text}`}>
              {LOOKS[type].sign + text || ' '}
            </Text>
          </View>
        ))}
      </View>
    </Dialog>
  )
}
