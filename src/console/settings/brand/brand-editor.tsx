import { useState } from 'react'
import { View } from 'react-native'
import {
  Button,
  Inline,
  Input,
  Line,
  Loaded,
  Notice,
  newerNotice,
  Section,
  SubmitContext,
  timeAs,
} from '@/console/kit'
import type { Versioned } from '@/core/api/api'
import { useLeaveQuestion } from '@/core/form/unsaved-input'
import { useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { safeToast } from '@/core/toast/toast'
import { Icon } from '@/core/ui/icon/icon'
import { SmartImage } from '@/core/ui/smart-image'
import { describeMediaError, type UploadedMedia } from '@/device/upload/media-upload'
import { pickLocalFiles } from '@/device/upload/pick-local-files'
import { brandConfig, regenerateIcons, saveBrand, uploadIcon } from './brand-requests'
import type { BrandConfig } from './brand-types'

const DEFAULT_NAME = '晴禾乐居'
const NAME_LENGTH = 20
const SOON = '约 3 秒内新打开页面即生效'
const PREVIEW = { width: 88, height: 88, borderRadius: 88 * 0.22 }

const toast = (title: string, text: string) => ({ title, text, toast: true })

type NameForm = Versioned<{ name: string }>

const timeOf = (time?: string) => timeAs('YYYY/M/D HH:mm:ss', time)

/** The name and the icon of the apps. */
export function BrandEditor({ isHq = true }: { isHq?: boolean }) {
  const brand = useScreenQuery(brandConfig)
  return <Loaded query={brand}>{(stored) => <Editor stored={stored} isHq={isHq} />}</Loaded>
}

function Editor({ stored, isHq }: { stored: BrandConfig; isHq: boolean }) {
  const storedName = (stored.app_name || DEFAULT_NAME).trim()
  const start = { name: storedName, version: stored.version }
  // Two drafts, since the icon is saved without the name.
  const form = useForm<NameForm>(start)
  const [uploaded, setUploaded] = useState<UploadedMedia>()
  const { name } = form.values
  const isNameChanged = name.trim() !== storedName
  const icon = uploaded ?? { key: stored.icon_key ?? '', url: stored.icon_url ?? '' }

  useLeaveQuestion(isNameChanged || !!uploaded, '品牌设置尚未保存', () => {
    form.reset()
    setUploaded(undefined)
  })

  const store = (sent: NameForm, { key, url }: UploadedMedia) =>
    saveBrand({
      app_name: sent.name.trim(),
      icon_key: key,
      icon_url: url,
      version: sent.version,
    })
  const save = useAction((sent: NameForm) => store(sent, icon), {
    done: toast('保存成功', '新打开页面即生效（约 3 秒内）'),
    failed: { title: '保存失败', otherwise: '请稍后重试', toast: true },
    onDone(_, sent) {
      form.markSaved(sent)
      setUploaded(undefined)
    },
  })
  const saveIcon = useAction((media: UploadedMedia) => store(start, media), {
    done: () =>
      isNameChanged
        ? safeToast('info', '图标已上传并生效', '名称草稿未保存，请点「保存品牌设置」')
        : toast('图标已上传并生效', SOON),
    failed: toast('图标已上传但保存失败', '请点击「保存品牌设置」重试'),
    onDone: () => setUploaded(undefined),
  })
  const upload = useAction(uploadIcon, {
    reload: false,
    failed: (error) => toast('图标上传失败', describeMediaError(error)),
    onDone(media) {
      setUploaded(media)
      void saveIcon.run(media)
    },
  })
  const regenerate = useAction(regenerateIcons, {
    done: toast('圆角图标已重新生成', SOON),
    failed: { title: '重新生成失败', otherwise: '请稍后重试', toast: true },
  })
  const isUploading = upload.isBusy || saveIcon.isBusy
  const isBusy = isUploading || save.isBusy

  function submit() {
    if (!isHq || isBusy) return
    if (name.trim().length <= NAME_LENGTH) void save.run(form.values)
    else safeToast('error', '名称过长', `APP 名称不能超过 ${NAME_LENGTH} 个字`)
  }

  async function changeIcon() {
    const [file] = await pickLocalFiles('image/png,image/jpeg').catch((error) => {
      safeToast('error', '图标上传失败', describeMediaError(error))
      return []
    })
    if (!file) return
    if (!file.mimeType || /png|jpe?g/i.test(file.mimeType)) void upload.run(file)
    else safeToast('error', '仅支持 PNG / JPG', '请选择 png 或 jpg 格式图片')
  }

  return (
    <>
      {!isHq && <Notice tone="muted">品牌基础信息由平台总部统一维护，城市后台仅可查看</Notice>}
      <Section title="APP 名称">
        <SubmitContext value={submit}>
          <Input
            label="APP 名称"
            placeholder="请输入 APP 名称"
            editable={isHq}
            maxLength={NAME_LENGTH}
            {...form.text('name')}
          />
        </SubmitContext>
        <Inline apart>
          <Line quiet>留空保存将回退为默认「晴禾乐居」</Line>
          <Line quiet tone={name.length >= NAME_LENGTH ? 'danger' : 'muted'}>
            {`${name.length}/${NAME_LENGTH} 字`}
          </Line>
        </Inline>
      </Section>
      <Section
        title="APP 图标"
        note="支持 PNG / JPG。建议上传 1024×1024 正方形图。favicon/PWA 图标将自动生成 22% 圆角（四角透明），apple-touch-icon 保持方角全出血。上传成功后自动保存生效。"
      >
        <View className="flex-row items-center gap-4">
          <View
            className="items-center justify-center overflow-hidden bg-muted-soft"
            style={PREVIEW}
          >
            {icon.url ? (
              <SmartImage uri={icon.url} label="APP 图标预览" style={PREVIEW} />
            ) : (
              <Icon name="image" tone="muted" size={26} />
            )}
          </View>
          <View className="flex-1 gap-2">
            {isHq && (
              <Inline>
                <Button
                  label="更换图标"
                  busyLabel="上传中…"
                  busy={isUploading}
                  disabled={isBusy}
                  onPress={changeIcon}
                />
                {icon.key ? (
                  <Button
                    label="重新生成圆角图标"
                    busyLabel="生成中…"
                    busy={regenerate.isBusy}
                    disabled={isBusy}
                    onPress={regenerate.run}
                  />
                ) : null}
              </Inline>
            )}
            {icon.key ? (
              isHq && <Line quiet>对已上传的原图重跑各尺寸圆角/方角图标生成</Line>
            ) : (
              <Line quiet>未自定义图标时使用内置绿房图标</Line>
            )}
          </View>
        </View>
        {newerNotice(form)}
        {isHq || stored.updated_by || stored.updated_at ? (
          <View className="flex-row items-center gap-4 border-t border-line pt-3">
            <View className="flex-1">
              {stored.updated_by || stored.updated_at ? (
                <Line
                  quiet
                >{`上次修改：${stored.updated_by || '—'} · ${timeOf(stored.updated_at)}`}</Line>
              ) : null}
            </View>
            {isHq && (
              <Button
                kind="primary"
                label="保存品牌设置"
                busyLabel="保存中…"
                busy={save.isBusy}
                disabled={isBusy}
                onPress={submit}
              />
            )}
          </View>
        ) : null}
      </Section>
    </>
  )
}
