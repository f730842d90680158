import { useState } from 'react'
import { View } from 'react-native'
import {
  ALL,
  Button,
  Chips,
  Control,
  Dialog,
  EmptyState,
  fits,
  Line,
  Loaded,
  Section,
} from '@/console/kit'
import { consolePath } from '@/console/shell'
import type { Versioned } from '@/core/api/api'
import type { Form } from '@/core/form/use-form'
import { versionLabel } from '@/core/format/format'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { Icon } from '@/core/ui/icon/icon'
import { agreementChoices } from './brand-requests'
import type { ListedAgreement } from './brand-types'
import { AGREEMENT_SLOTS, type PlatformInfo, type SlotField } from './platform-info'

const versionOf = ({ currentVersion }: ListedAgreement) =>
  currentVersion ? versionLabel(currentVersion) : '未发布'

/** Which agreement stands in each place. A choice is stored with the rest of the form. */
export function AgreementSlots({
  form,
  editable,
}: {
  form: Form<Versioned<PlatformInfo>>
  editable: boolean
}) {
  const router = useSafeRouter()
  const agreements = useScreenQuery(agreementChoices)
  const [picking, setPicking] = useState<SlotField>()
  const openWorkbench = () => router.push(consolePath('/admin/agreements'))
  return (
    <Section
      title="协议正文（协议版本管理引用）"
      beside={
        editable && (
          <View className="ml-auto">
            <Button kind="text" label="前往协议管理工作台" onPress={openWorkbench} />
          </View>
        )
      }
    >
      <Line quiet>
        关于页四个协议入口分别从协议版本管理选择对应协议，此处仅存引用
        ID；正文与版本以协议管理工作台为单一数据源
      </Line>
      <Loaded query={agreements}>
        {(list) => (
          <>
            {AGREEMENT_SLOTS.map(({ field, label }) => {
              const chosen = list?.find(({ id }) => String(id) === form.values[field])
              return (
                <View
                  key={field}
                  role="group"
                  aria-label={label}
                  className="flex-row items-center border-t border-line pt-3"
                >
                  <View className="flex-1 gap-0.5">
                    <Line>{label}</Line>
                    <Line quiet tone={chosen ? 'brand' : 'muted'}>
                      {chosen
                        ? `《${chosen.name}》 ${versionOf(chosen)}`
                        : '未选择（回退默认协议或暂无内容）'}
                    </Line>
                  </View>
                  {editable && (
                    <Button
                      kind="text"
                      label={chosen ? '更换' : '选择'}
                      onPress={() => setPicking(field)}
                    />
                  )}
                  {editable && chosen && (
                    <Button kind="danger" label="清除" onPress={() => form.set({ [field]: '' })} />
                  )}
                </View>
              )
            })}
            <Line quiet>
              {list
                ? `可选协议 ${list.length} 个（含协议与合同）`
                : '协议正文与版本由总部统一管理，城市后台此处只读引用。'}
            </Line>
            {picking && (
              <AgreementPicker
                list={list}
                {...form.choice(picking)}
                onClose={() => setPicking(undefined)}
              />
            )}
          </>
        )}
      </Loaded>
    </Section>
  )
}

const CATEGORIES = [ALL, { key: 'agreement', label: '协议' }, { key: 'contract', label: '合同' }]

type PickerProps = {
  list: ListedAgreement[] | null
  value: string
  onChange: (id: string) => void
  onClose: () => void
}

function AgreementPicker({ list, value, onChange, onClose }: PickerProps) {
  const [category, setCategory] = useState('')
  const shown = (list ?? []).filter((one) => fits(category, one.category))
  return (
    <Dialog title="选择协议" onClose={onClose}>
      <Chips label="类别" choices={CATEGORIES} value={category} onChange={setCategory} />
      {shown.length === 0 ? (
        <EmptyState
          title={
            list
              ? '暂无可用协议，请先在协议管理工作台新增'
              : '城市后台无协议清单权限，协议由总部统一配置'
          }
        />
      ) : (
        <View role="radiogroup" aria-label="协议" className="gap-1">
          {shown.map((agreement) => {
            const isChosen = String(agreement.id) === value
            return (
              <Control
                key={agreement.id}
                role="radio"
                aria-checked={isChosen}
                onPress={() => {
                  onChange(String(agreement.id))
                  onClose()
                }}
                className={`flex-row items-center gap-3 rounded-md px-3 py-2 ${isChosen ? 'bg-brand-soft' : 'hover:bg-ink/5'}`}
              >
                <View className="flex-1 gap-0.5">
                  <Line>{`《${agreement.name}》`}</Line>
                  <Line
                    quiet
                  >{`${agreement.category === 'contract' ? '合同' : '协议'} · ${versionOf(agreement)}`}</Line>
                </View>
                {isChosen && <Icon name="check" tone="brand" size={14} />}
              </Control>
            )
          })}
        </View>
      )}
    </Dialog>
  )
}
