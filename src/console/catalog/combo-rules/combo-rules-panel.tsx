import {
  configStore,
  Loaded,
  Notice,
  NumberRow,
  PanelShell,
  SwitchRow,
  saveConfig,
  savedTexts,
} from '@/console/kit'
import { useInspect } from '@/console/shell'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { COMBO_VARIANTS, type ComboVariant, comboErrors, comboForm, comboRules } from './combo-form'

type Props = { isHq?: boolean; variant?: ComboVariant }

/** What a family may combine in one order, and the least that the order must cost. */
export function ComboRulesPanel({ isHq = true, variant = 'global' }: Props) {
  const { key, minimum, title, desc, mixHint, amountHint, saved } = COMBO_VARIANTS[variant]
  const { isReadonly } = useInspect()
  const showsValues = isHq || isReadonly
  const editable = isHq && !isReadonly
  const store = useScreenQuery({ ...configStore, enabled: showsValues })
  const form = useForm(comboForm(variant, store.data?.configs[key]), comboErrors)
  const save = useAction(saveConfig, { ...savedTexts(saved), onDone: form.reset })

  const onSave = () =>
    form.submit(
      (values) => save.run({ key, value: comboRules(values) }),
      (error) => showAlert('输入有误', error),
    )

  return (
    <PanelShell
      icon="layer-group"
      title={title}
      desc={desc}
      editable={editable}
      saving={save.isBusy}
      onSave={store.data && onSave}
    >
      {showsValues ? (
        <Loaded query={store}>
          {() => (
            <>
              <SwitchRow
                label="跨区块组合"
                sub={mixHint}
                editable={editable}
                {...form.choice('allowCrossMix')}
              />
              {variant === 'global' && (
                <SwitchRow
                  label="医疗封闭组合"
                  sub="开启后：专业医疗护理类仅可本类内组合，禁止与居家、康复、文娱类混合下单"
                  editable={editable}
                  {...form.choice('medicalClosed')}
                />
              )}
              <NumberRow
                label="最低起订金额（元）"
                sub={amountHint}
                placeholder={String(minimum)}
                editable={editable}
                {...form.text('minOrderAmount')}
              />
            </>
          )}
        </Loaded>
      ) : (
        <Notice tone="muted">
          该配置由总部统一维护，城市不可修改；组合规则与最低起订金额按总部下发执行。
        </Notice>
      )}
    </PanelShell>
  )
}
