import { View } from 'react-native'
import {
  configStore,
  Input,
  Line,
  Loaded,
  Notice,
  PanelStrip,
  Setting,
  SettingsRow,
  saveConfig,
  savedTexts,
  Toggle,
} from '@/console/kit'
import { useInspect } from '@/console/shell'
import type { Versioned } from '@/core/api/api'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import {
  COMBO_VARIANTS,
  type ComboForm,
  type ComboVariant,
  comboErrors,
  comboForm,
  comboRules,
} from './combo-form'

const MINIMUM = '最低起订金额（元）'
const MEDICAL_HINT = '开启后：专业医疗护理类仅可本类内组合，禁止与居家、康复、文娱类混合下单'

/** The placeholder is as high as the settings, so that the list below stays in place. */
const LOADING = (
  <View className="h-[70px] justify-center">
    <Line tone="muted">加载中…</Line>
  </View>
)

type Props = { isHq?: boolean; variant?: ComboVariant }

/** What a family may combine in one order, and the least that the order must cost. */
export function ComboRulesPanel({ isHq = true, variant = 'global' }: Props) {
  const { key, minimum, title, desc, mixHint, amountHint, saved } = COMBO_VARIANTS[variant]
  const { isReadonly } = useInspect()
  const showsValues = isHq || isReadonly
  const editable = isHq && !isReadonly
  const store = useScreenQuery({ ...configStore, enabled: showsValues })
  const form = useForm<Versioned<ComboForm>>(
    { ...comboForm(variant, store.data?.configs[key]), version: store.data?.versions[key] },
    comboErrors,
  )
  const save = useAction(
    (values: Versioned<ComboForm>) =>
      saveConfig({ key, value: comboRules(values), version: values.version }),
    { ...savedTexts(saved), onDone: (_, sent) => form.markSaved(sent) },
  )

  const onSave = () => form.submit(save.run, (error) => showAlert('输入有误', error))

  const toggle = (name: 'allowCrossMix' | 'medicalClosed', label: string, hint: string) => (
    <Setting label={label} sub={hint}>
      <Toggle label={label} disabled={!editable} {...form.choice(name)} />
    </Setting>
  )

  return (
    <PanelStrip
      title={title}
      desc={desc}
      form={form}
      editable={editable}
      saving={save.isBusy}
      onSave={store.data && onSave}
    >
      {showsValues ? (
        <Loaded query={store} loading={LOADING}>
          {() => (
            <SettingsRow>
              {toggle('allowCrossMix', '跨区块组合', mixHint)}
              {variant === 'global' && toggle('medicalClosed', '医疗封闭组合', MEDICAL_HINT)}
              <Setting label={MINIMUM} sub={amountHint}>
                <View className="w-24">
                  <Input
                    label={MINIMUM}
                    inputMode="decimal"
                    autoComplete="off"
                    placeholder={String(minimum)}
                    editable={editable}
                    {...form.text('minOrderAmount')}
                  />
                </View>
              </Setting>
            </SettingsRow>
          )}
        </Loaded>
      ) : (
        <Notice tone="muted">
          该配置由总部统一维护，城市不可修改；组合规则与最低起订金额按总部下发执行。
        </Notice>
      )}
    </PanelStrip>
  )
}
