import { View } from 'react-native'
import { FieldRow, Input, Loaded, PanelShell, savedTexts } from '@/console/kit'
import { inDialog, useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { type PlatformConfig, platformConfig, savePlatformConfig } from './system-requests'

export function PlatformConfigPanel({ isHq }: { isHq: boolean }) {
  const stored = useScreenQuery(platformConfig)
  const { name, logo, serviceHours, version } = stored.data ?? {}
  // The apps have their name and logo built in. What is stored of them is sent back as it is.
  const form = useForm<PlatformConfig>({
    name: name || '晴禾乐居',
    logo: logo ?? '',
    serviceHours: serviceHours ?? '',
    version,
  })
  const save = useAction(savePlatformConfig, {
    ...savedTexts('平台基础配置已更新'),
    onDone: (_, sent) => form.markSaved(sent),
  })
  return (
    <PanelShell
      icon="globe"
      title="平台基础配置"
      desc="服务时间范围（品牌信息与客服电话统一在「品牌与资质」内配置）"
      form={form}
      editable={isHq}
      saving={save.isBusy}
      onSave={stored.data && (() => form.submit(save.run, inDialog))}
    >
      <Loaded query={stored}>
        {() => (
          <FieldRow label="服务时间范围" sub="如 00:00-24:00，用于下单时段校验">
            <View className="w-32">
              <Input
                label="服务时间范围"
                placeholder="00:00-24:00"
                textAlign="right"
                editable={isHq}
                {...form.text('serviceHours')}
              />
            </View>
          </FieldRow>
        )}
      </Loaded>
    </PanelShell>
  )
}
