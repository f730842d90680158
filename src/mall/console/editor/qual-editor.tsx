import { useRef } from 'react'
import { View } from 'react-native'
import { DateField, Field, FormRow, Inline, Line, PicturesField } from '@/console/kit'
import { Tag } from '@/core/ui/status-pill'
import type { MediaCaptureFile } from '@/device/upload/media-upload'
import { uploadPicture } from '../mall-requests'
import { lacksPhoto, type QualForm } from './quals'

type Props = {
  form: QualForm
  onChange: (changes: Partial<QualForm>) => void
  onBusy: (isBusy: boolean) => void
}

export function QualEditor({ form, onChange, onBusy }: Props) {
  const { qualName, required, photos } = form
  const uploaded = useRef<QualForm['photos']>([])

  async function upload(file: MediaCaptureFile) {
    const answer = await uploadPicture(file)
    uploaded.current.push({ uri: answer.url, key: answer.key })
    return answer
  }

  function setPhotos(uris: string[]) {
    const known = [...photos, ...uploaded.current]
    onChange({ photos: uris.flatMap((uri) => known.find((photo) => photo.uri === uri) ?? []) })
  }

  return (
    <View role="group" aria-label={qualName} className="gap-3 rounded-md border border-line p-3">
      <Inline>
        <Line strong>
          {required ? <Line tone="danger">*</Line> : null}
          {qualName}
        </Line>
        {required ? null : <Tag text="选填" tone="muted" />}
      </Inline>
      <FormRow>
        <Field
          label="证书编号"
          value={form.certNo}
          onChangeText={(certNo) => onChange({ certNo })}
        />
        <DateField
          label="有效期至"
          value={form.validUntil}
          onChangeText={(validUntil) => onChange({ validUntil })}
        />
      </FormRow>
      <PicturesField
        label="附件图"
        addLabel="上传"
        most={20}
        width={64}
        upload={upload}
        onBusy={onBusy}
        value={photos.map(({ uri }) => uri)}
        onChange={setPhotos}
      />
      {lacksPhoto(form) && (
        <Line quiet tone="danger">
          必填资质：请至少上传 1 张附件图
        </Line>
      )}
    </View>
  )
}
