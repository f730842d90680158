import { View } from 'react-native'
import { Button, Grid, Inline, Input, Line, Loaded, Section, Thumbnails } from '@/console/kit'
import { useLeaveQuestion } from '@/core/form/unsaved-input'
import { type FormErrors, inToast, useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { SmartImage } from '@/core/ui/smart-image'
import { Text } from '@/core/ui/text'
import { pickPhoto } from '@/device/upload/pick-file'
import {
  type HqQualification,
  hqQualifications,
  type QualForm,
  removeQual,
  submitQual,
  uploadQualPhoto,
} from './headquarters-requests'

const NO_QUAL: QualForm = { title: '', certNo: '', photo: null }

const qualErrors = ({ title, photo }: QualForm): FormErrors<QualForm> => ({
  title: title.trim() ? undefined : '请填写资质名称',
  photo: photo ? undefined : '请上传资质图片',
})

const PHOTO = { width: 88, height: 64 }

/** The certificates of the platform's operator. */
export function HqQualifications() {
  const query = useScreenQuery(hqQualifications)
  return (
    <Section
      title="总部合规企业资质"
      beside={query.data && <Line quiet>{`已上传 ${query.data.length} 份，可上传多份`}</Line>}
    >
      <Loaded query={query}>
        {(certificates) => (
          <>
            {certificates.length === 0 ? (
              <Line tone="muted">
                暂未上传资质，请上传营业执照、养老服务机构备案、增值电信业务许可等合规资质
              </Line>
            ) : (
              <Grid least={340}>
                {certificates.map((one) => (
                  <Certificate key={one.id} {...one} />
                ))}
              </Grid>
            )}
            <UploadForm />
          </>
        )}
      </Loaded>
    </Section>
  )
}

function Certificate({ id, title, cert_no, photo_url }: HqQualification) {
  // The card that stays is all that tells of a failure.
  const remove = useAction(() => removeQual(id), { failed: () => undefined })
  return (
    <View
      role="group"
      aria-label={title}
      className="flex-row items-center gap-3 rounded-lg border border-line p-2"
    >
      {photo_url ? (
        <Thumbnails label={title} uris={[photo_url]} {...PHOTO} />
      ) : (
        <SmartImage className="rounded-md" style={PHOTO} />
      )}
      <View className="flex-1 gap-0.5">
        <Text selectable numberOfLines={1} className="text-caption font-semibold">
          {title}
        </Text>
        {cert_no ? (
          <Text selectable numberOfLines={1} className="text-small text-muted">
            编号：{cert_no}
          </Text>
        ) : null}
      </View>
      <Button label="删除" kind="danger" onPress={remove.run} />
    </View>
  )
}

function UploadForm() {
  const form = useForm(NO_QUAL, qualErrors)
  useLeaveQuestion(form.isChanged, '资质尚未上传')
  const upload = useAction(uploadQualPhoto, {
    failed: { otherwise: '上传失败' },
    reload: false,
    onDone: (photo) => form.set({ photo }),
  })
  const save = useAction(submitQual, {
    done: '资质已上传',
    failed: { otherwise: '保存失败' },
    onDone: form.reset,
  })
  async function pickQualPhoto() {
    const picked = await pickPhoto()
    if (picked === 'denied') inToast('请授予相册权限以上传资质图片')
    else if (picked) await upload.run(picked)
  }
  const { photo } = form.values

  return (
    <View className="border-t border-line pt-3">
      <Inline>
        <View className="w-72">
          <Input
            label="资质名称"
            placeholder="资质名称（如 养老服务机构备案证）"
            {...form.text('title')}
          />
        </View>
        <View className="w-56">
          <Input label="证书编号" placeholder="证书编号（选填）" {...form.text('certNo')} />
        </View>
        <Button
          label={photo ? '重新上传图片' : '上传资质图片'}
          icon="image"
          busyLabel="上传中…"
          busy={upload.isBusy}
          onPress={pickQualPhoto}
        />
        {photo && <Thumbnails label="资质图片" uris={[photo.uri]} width={44} height={32} />}
        <Button
          label="保存资质"
          busy={save.isBusy}
          onPress={() => form.submit(save.run, inToast)}
        />
      </Inline>
    </View>
  )
}
