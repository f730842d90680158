import { useState } from 'react'
import { View } from 'react-native'
import {
  Button,
  Input,
  isWholeBetween,
  Line,
  Loaded,
  NumberRow,
  PanelShell,
  parseNumber,
  RemovableTags,
  Section,
  savedTexts,
} from '@/console/kit'
import { inDialog } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import {
  addCertType,
  certTypes,
  deleteCertType,
  expiryWindow,
  saveExpiryWindow,
} from './settings-requests'

export function CertManagementPanel({ isHq }: { isHq: boolean }) {
  const query = useScreenQuery(certTypes)
  const [typed, setTyped] = useState('')
  const add = useAction(addCertType, { failed: '新增失败', onDone: () => setTyped('') })
  const remove = useAction(deleteCertType, {
    confirm: (name) => ({
      title: '删除证书类型',
      text: `确定删除「${name}」？已配置该证书的服务与护工不受影响校验，但使用中的类型无法删除`,
      yes: '删除',
      danger: true,
    }),
    failed: '无法删除',
    perInput: true,
  })
  const submit = () => (typed.trim() ? add.run(typed.trim()) : inDialog('请填写证书类型名称'))
  return (
    <Section
      title="证书管理"
      note="证书类型用于服务项资质多选配置与护工资质上传，新增后即时生效；已被服务配置或护工证书使用的类型不可删除"
    >
      <Loaded query={query}>
        {(names) => (
          <>
            {names.length === 0 ? (
              <Line tone="muted">暂无证书类型</Line>
            ) : (
              <RemovableTags
                icon="id-card"
                value={names}
                disabled={!isHq}
                onChange={(_rest, removed) => remove.run(removed)}
              />
            )}
            {isHq && (
              <View className="flex-row gap-2">
                <View className="flex-1">
                  <Input
                    label="新增证书类型"
                    placeholder="新增证书类型，如：心理咨询师证"
                    autoComplete="off"
                    value={typed}
                    onChangeText={setTyped}
                    onSubmitEditing={submit}
                  />
                </View>
                <Button label="添加" busy={add.isBusy} onPress={submit} />
              </View>
            )}
          </>
        )}
      </Loaded>
    </Section>
  )
}

export function CertExpiryPanel({ isHq }: { isHq: boolean }) {
  const query = useScreenQuery(expiryWindow)
  const [typed, setTyped] = useState<string>()
  const text = typed ?? String(query.data?.days ?? 30)
  const save = useAction(saveExpiryWindow, savedTexts('证书临期告警天数已更新'))
  const submit = () =>
    isWholeBetween(text, 1, Infinity)
      ? save.run(Number(parseNumber(text)))
      : inDialog('告警天数需为大于 0 的整数')
  return (
    <PanelShell
      icon="calendar-day"
      title="证书临期告警"
      desc="护理员证书距到期日 N 天内触发临期告警（驾驶舱「证书临期人数」据此统计）"
      editable={isHq}
      saving={save.isBusy}
      onSave={query.data && submit}
    >
      <Loaded query={query}>
        {() => (
          <NumberRow
            label="告警天数"
            inputMode="numeric"
            suffix="天"
            editable={isHq}
            value={text}
            onChangeText={setTyped}
          />
        )}
      </Loaded>
    </PanelShell>
  )
}
