import { View } from 'react-native'
import { Button, Labelled, PicturesField, usePictureUpload } from '@/console/kit'
import type { Form } from '@/core/form/use-form'
import { type MediaCaptureFile, uploadMediaCapture } from '@/device/upload/media-upload'
import { Portrait } from './portrait'
import { MOST_PHOTOS, type StaffForm } from './staff-form'

type Props = { form: Form<StaffForm>; isBusy: boolean; onBusy: (isBusy: boolean) => void }

/** Edits portrait and album. An upload is shown by its address, and saved by its key. */
export function StaffPictures({ form, isBusy, onBusy }: Props) {
  async function upload(file: MediaCaptureFile) {
    const { key, url } = await uploadMediaCapture(file)
    if (!key) return { url: '' }
    const shown = url || key
    form.set({ photoKeys: { ...form.latest().photoKeys, [shown]: key } })
    return { url: shown }
  }
  const portrait = usePictureUpload(
    ([url = '']) => form.set({ avatarUrl: url, avatarKey: form.latest().photoKeys[url] }),
    { upload, onBusy },
  )
  return (
    <>
      <Labelled label="头像照片">
        <View className="flex-row items-end gap-3">
          <Portrait uri={form.values.avatarUrl ?? form.values.avatarKey} />
          <Button
            label="上传头像"
            busy={portrait.isBusy}
            disabled={isBusy}
            onPress={portrait.pick}
          />
        </View>
      </Labelled>
      <PicturesField
        label={`相册（最多 ${MOST_PHOTOS} 张）`}
        most={MOST_PHOTOS}
        disabled={isBusy}
        upload={upload}
        onBusy={onBusy}
        {...form.choice('photos')}
      />
    </>
  )
}
