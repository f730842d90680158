import { tellUploadFailed } from '@/console/kit'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { useLeaveQuestion } from '@/core/form/unsaved-input'
import { inDialog, useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { type MediaCaptureFile, uploadMediaCapture } from '@/device/upload/media-upload'
import { pickLocalFiles } from '@/device/upload/pick-local-files'
import { heldText, savedAs } from '../../ads/ad-slot'
import { saveSlot } from '../home-requests'
import { type SlotForm, type SlotItem, slotBody, slotProblem } from '../slot-form'

export type SlotDraft = ReturnType<typeof useSlotDraft>

/** What is edited of one slot, with its uploads and its save. It outlasts closing the slot. */
export function useSlotDraft(stored: SlotForm, onSaved: () => void) {
  const form = useForm(stored)
  useLeaveQuestion(form.isChanged, '首页广告位尚未保存')
  const editItem = (at: number, patch: Partial<SlotItem>) =>
    form.set({
      items: form.latest().items.map((item, i) => (i === at ? { ...item, ...patch } : item)),
    })

  const upload = useAction(
    ({ file }: { file: MediaCaptureFile; at: number }) => uploadMediaCapture(file),
    {
      reload: false,
      failed: tellUploadFailed,
      onDone: ({ url }, { at }) => editItem(at, { image_url: url }),
    },
  )

  const save = useAction(
    (values: SlotForm) => saveSlot(values.id, slotBody(values), values.version),
    {
      failed: '保存失败',
      done: ({ review_status }, values) => ({
        title: '已保存',
        text:
          review_status === 'pending'
            ? heldText(values)
            : '与「广告位管理」同一条数据已更新，APP 即时生效',
      }),
      onDone(saved, sent) {
        form.markSaved(sent, savedAs(sent, saved))
        onSaved()
      },
    },
  )

  return {
    form,
    editItem,
    /** The place of the item whose picture is on its way. */
    uploadingAt: upload.input?.at,
    async pickPicture(at: number) {
      const [file] = (await pickLocalFiles('image/*').catch(tellUploadFailed)) ?? []
      if (!file) return
      if (!/(^|\.)(jpe?g|png)$/i.test(file.fileName)) {
        return void showAlert('格式不支持', '仅支持 jpg/png 格式')
      }
      await upload.run({ file, at })
    },
    isSaving: save.isBusy,
    save() {
      const problem = slotProblem(form.latest())
      if (problem) inDialog(problem)
      else void save.run(form.latest())
    },
  }
}
