import {
  ConsolePage,
  configStore,
  Field,
  FormGroup,
  FormRow,
  Inline,
  Input,
  Lane,
  Lanes,
  Loaded,
  Notice,
  PanelShell,
  saveConfig,
  savedTexts,
} from '@/console/kit'
import { isAdministrator } from '@/console/shell'
import type { Versioned } from '@/core/api/api'
import { inDialog } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Tag } from '@/core/ui/status-pill'
import { useAuth } from '@/session/auth-context'
import { SupportPhonesAdmin } from '../phones/phone-tabs'
import { useVisitForm } from '../use-visit-form'
import { AgreementSlots } from './agreement-slots'
import { BrandEditor } from './brand-editor'
import {
  formOfInfo,
  INFO_FIELDS,
  INFO_ROWS,
  infoErrors,
  infoToStore,
  type PlatformInfo,
} from './platform-info'

export function AdminBrandScreen() {
  const { profile } = useAuth()
  const isHq = isAdministrator(profile)
  const store = useScreenQuery(configStore)
  // One record over three cards: either button saves all of it.
  const form = useVisitForm<Versioned<PlatformInfo>>(
    {
      ...formOfInfo(store.data?.configs.platform_info),
      version: store.data?.versions.platform_info,
    },
    infoErrors,
  )
  const save = useAction(
    ({ version, ...info }: Versioned<PlatformInfo>) =>
      saveConfig({ key: 'platform_info', value: infoToStore(info), version }),
    {
      ...savedTexts('品牌与资质已更新，APP 关于页/设置页约 3 秒内生效'),
      onDone: (_, sent) => form.markSaved(sent),
    },
  )
  const panel = {
    form,
    editable: isHq,
    saving: save.isBusy,
    onSave: store.data && (() => form.submit(save.run, inDialog)),
  }

  return (
    <ConsolePage
      title="品牌与资质"
      beside={
        !isHq && (
          <Inline>
            <Tag tone="warning" text="总部专属功能" />
          </Inline>
        )
      }
    >
      {!isHq && (
        <Notice tone="warning">
          品牌与资质由平台总部统一维护，城市后台仅可查看（公司主体/备案号等总部专属字段只读）
        </Notice>
      )}
      <Lanes>
        <Lane width={480}>
          <BrandEditor isHq={isHq} />
          <FormGroup title="客服电话（此处仅作兼容，首选号码以平台总部客服电话为准）">
            <PanelShell
              icon="phone"
              title="平台归口客服电话"
              desc="此号码为未开通城市专属客服时的总部兜底电话；城市专属号码请在下方「平台总部客服电话」区切换到对应城市标签后配置。"
              saveWords={{ label: '保存归口客服电话' }}
              {...panel}
            >
              <Loaded query={store}>
                {() => (
                  <Input
                    label="平台归口客服电话"
                    placeholder="请填写对外公示的监督举报电话"
                    editable={isHq}
                    {...form.text('supervisePhone')}
                  />
                )}
              </Loaded>
            </PanelShell>
            <SupportPhonesAdmin
              isHq={isHq}
              accountType={profile?.accountType}
              adminRole={profile?.adminRole}
            />
          </FormGroup>
        </Lane>
        <Lane width={480}>
          <PanelShell
            icon="id-card"
            title="品牌与资质信息"
            desc="关于页与全站展示的品牌、协议、备案、主体与版权信息；保存后 APP 刷新即时生效，无需改代码"
            saveWords={{ label: '保存品牌与资质' }}
            {...panel}
          >
            <Loaded query={store}>
              {() =>
                INFO_ROWS.map((names) => (
                  <FormRow key={names[0]}>
                    {names.map((name) => (
                      <Field
                        key={name}
                        editable={isHq}
                        {...INFO_FIELDS[name]}
                        {...form.text(name)}
                      />
                    ))}
                  </FormRow>
                ))
              }
            </Loaded>
          </PanelShell>
          {store.data && <AgreementSlots form={form} editable={isHq} />}
        </Lane>
      </Lanes>
    </ConsolePage>
  )
}
